"""Who speaks in the game, what they say, and through which radio."""
LINES = {}
RATE = 22050

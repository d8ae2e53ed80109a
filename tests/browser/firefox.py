"""Firefox, as far as a player needs it: with the methods of selenium's browsers, for which Debian has no driver.

It listens by itself, in the newer way that browsers have agreed on (WebDriver BiDi).
"""

import base64
import json
import pathlib
import socket
import subprocess
import tempfile
import time

from wsproto import ConnectionType, WSConnection
from wsproto.events import AcceptConnection, Request, TextMessage


class Firefox:
    def __init__(self, width, height, patience):
        self.profile = tempfile.TemporaryDirectory(ignore_cleanup_errors=True)
        # It draws on a machine without a graphics card, and sounds need no click. As some players want it, nothing is
        # kept: the page is refused more there than elsewhere.
        pathlib.Path(self.profile.name, 'user.js').write_text(
            'user_pref("webgl.force-enabled", true); user_pref("media.autoplay.default", 0);'
            'user_pref("network.cookie.cookieBehavior", 2);')
        # Without any screen, it has no WebGL.
        self.program = subprocess.Popen(
            ['xvfb-run', '--auto-servernum', 'firefox-esr', '--remote-debugging-port=0', '--profile',
             self.profile.name], stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        host, port = self.wait_for_place(patience)
        self.socket = socket.create_connection((host, port), patience)
        self.line = WSConnection(ConnectionType.CLIENT)
        self.socket.sendall(self.line.send(Request(host=f'{host}:{port}', target='/session')))
        self.heard = self.listen()
        next(self.heard)
        self.asked = 0
        self.errors = []
        self.ask('session.new', capabilities={})
        self.ask('session.subscribe', events=['log.entryAdded'])
        self.page = {'context': self.ask('browsingContext.getTree')['contexts'][0]['context']}
        self.ask('browsingContext.setViewport', **self.page, viewport={'width': width, 'height': height})

    def wait_for_place(self, patience):
        """Where it listens: it writes that into its profile."""
        place = pathlib.Path(self.profile.name, 'WebDriverBiDiServer.json')
        end = time.monotonic() + patience
        while not place.exists() or not (text := place.read_text()):
            if time.monotonic() > end:
                raise TimeoutError('Firefox never listened')
            time.sleep(0.5)
        return json.loads(text).values()

    def listen(self):
        """First that the line is open, then each message."""
        text = ''
        while data := self.socket.recv(1 << 16):
            self.line.receive_data(data)
            for event in self.line.events():
                if isinstance(event, AcceptConnection):
                    yield {}
                elif isinstance(event, TextMessage):
                    text += event.data
                    if event.message_finished:
                        yield json.loads(text)
                        text = ''
        raise EOFError('Firefox has gone')

    def ask(self, method, **params):
        self.asked += 1
        question = json.dumps({'id': self.asked, 'method': method, 'params': params})
        self.socket.sendall(self.line.send(TextMessage(question)))
        for answer in self.heard:
            if answer.get('id') == self.asked:
                if answer['type'] == 'error':
                    raise RuntimeError(answer['message'])
                return answer['result']
            if answer.get('method') == 'log.entryAdded' and answer['params']['level'] == 'error':
                self.errors.append({'level': 'SEVERE', 'message': answer['params']['text']})

    def get(self, address):
        self.ask('browsingContext.navigate', **self.page, url=address, wait='complete')

    def execute_script(self, script, *values):
        # As text, both ways: BiDi has a form of its own for every kind of value.
        call = f'async () => JSON.stringify(await (function() {{{script}}}).apply(null, {json.dumps(values)}) ?? null)'
        answer = self.ask('script.callFunction', functionDeclaration=call, target=self.page, awaitPromise=True)
        if answer['type'] == 'exception':
            raise RuntimeError(answer['exceptionDetails']['text'])
        return json.loads(answer['result']['value'])

    def execute(self, _, actions):
        """Selenium's ActionBuilder hands over here what it has collected."""
        self.ask('input.performActions', **self.page, **actions)

    def get_log(self, _):
        errors, self.errors = self.errors, []
        return errors

    def save_screenshot(self, file):
        picture = self.ask('browsingContext.captureScreenshot', **self.page)['data']
        pathlib.Path(file).write_bytes(base64.b64decode(picture))

    def quit(self):
        self.ask('browser.close')
        self.program.wait()

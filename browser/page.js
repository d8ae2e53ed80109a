// What the page does for the game: it starts it, keeps its files, fetches its sounds and gives it the whole screen.

const state = document.getElementById('state');
const canvas = document.getElementById('canvas');
const title = document.title;
const home = '/libsdl';  // below it SDL puts the game's folder
const version = new URL(document.currentScript.src).search;  // all that belongs together has the same
let isInBattle = false;

var Module = {
  canvas,
  locateFile: name => name + version,
  // ?desert&7&hard goes straight to a battle, as on a desktop. The game leaves out what others have added to the link.
  arguments: [...new URLSearchParams(location.search)].map(([name, value]) => value ? `${name}=${value}` : name)
    .concat(['perf=1', 'telemetry=0'].filter(word => location.href.toLowerCase().includes(word))),
  setStatus: showLoading,
  preRun: [openHome],
  onRuntimeInitialized: () => {
    state.remove();
    document.fonts.add(new FontFace('Ordovan', FS.readFile('/fonts/Ordovan-Regular.ttf')));
    setInterval(goOnUnseen, 1000);
  },
  printErr: text => {
    console.warn(text);
    lastWords = text;
  },
  onAbort: end,
  // Also when all is well and the program has only begun: then with 0.
  quit: (status, error) => {
    if (status) end(error instanceof Error ? error.message : lastWords);
    throw error;
  },
  findServer,
  fetchFile,
  // Where the control of a name lies on the page, for whoever plays by a script; null unless it can be pressed now.
  find(name) {
    const place = ccall('PlaceOfControl', 'number', ['string'], [name]);
    if (!place) return null;
    const [x, y, width, height] = HEAPF32.subarray(place / 4, place / 4 + 4);
    const scale = canvas.clientWidth / canvas.width;
    return new DOMRect(x * scale, (canvas.height - y - height) * scale, width * scale, height * scale);
  },
  copy,
  fillScreen,
  keepBattle,
  letGoOn,
  keepsFiles: () => areKept,
  placeField, fillField, takeWriting, openKeyboard, endWriting,
};

// The game may go on while the page is hidden: every second, and whenever something arrives, since browsers make a
// hidden page wait for a minute or longer.
let goesOnUnseen = false;
function goOnUnseen() {
  if (!document.hidden || !goesOnUnseen || window.ABORT) return;
  ccall('RunUnseenFrame');
  // Emscripten keeps the sounds of a hidden page waiting: later on, all of them would be heard at once.
  if (AL.currentCtx) {
    Browser.mainLoop.timingMode = 0;  // as if it were seen
    AL.scheduleContextAudio(AL.currentCtx);
    Browser.mainLoop.timingMode = 1;
  }
}

// Chromium soon rings the timers of a hidden page only once a minute: a match would begin without the player. Those of a
// worker ring each second. Where none is allowed, the page's own must do.
let ringer = null;
function letGoOn(isOn) {
  goesOnUnseen = isOn;
  ringer?.terminate();
  ringer = null;
  if (!isOn) return;
  try {
    ringer = new Worker('data:text/javascript,setInterval(() => postMessage(null), 1000)');
    ringer.onmessage = goOnUnseen;
  } catch (error) {
    warn(error);
  }
}

// Friends have begun while the player looks at another page: its tab tells them.
function callBack() {
  if (document.hidden) document.title = `● ${title}`;
}
document.addEventListener('visibilitychange', () => { document.title = title; });

// What comes of emscripten's words, such as "Downloading data... (759747/4060920)".
function showLoading(text) {
  const [, done, all] = text.match(/(\d+)\/(\d+)/) ?? [];
  if (!window.ABORT && all) state.textContent = `Loading… ${Math.floor(100 * done / all)} %`;
}

// A part of the game may not arrive: a script, or what one asks for. Later on, faults of others don't end it.
function hearError(error) {
  if (state.isConnected || error instanceof WebAssembly.Exception || error instanceof WebAssembly.RuntimeError) {
    end(error?.message ?? '');
  }
}
window.addEventListener('error', ({error}) => hearError(error), true);
window.addEventListener('unhandledrejection', ({reason}) => hearError(reason));

// The program can't go on, or never began.
let lastWords = '';
function end(reason) {
  if (window.ABORT) return;
  const again = document.createElement('button');
  again.textContent = 'Start again';
  again.onclick = () => location.reload();
  tell(state.isConnected ? 'Ordovan could not be loaded. Are you still connected?'
    : `An error has ended the game. ${reason}`, again);
  again.focus();
}

function tell(text, ...below) {
  window.ABORT = true;  // emscripten's: no more frames
  isInBattle = false;
  const what = document.createElement('p');
  what.textContent = text;
  state.replaceChildren(what, ...below);
  document.body.replaceChildren(state);
  // Nothing reaches it, nor is heard of it.
  for (const type of ['keydown', 'keypress', 'keyup', 'mouseup', 'touchend', 'visibilitychange']) {
    window.addEventListener(type, event => event.stopImmediatePropagation(), true);
  }
  window.AL?.currentCtx?.audioCtx.close();
}

// Where the page comes from, for the game to play on, and behind it the secret that friends are sent.
function findServer() {
  if (location.protocol !== 'https:') return '';  // there, only the page itself is
  const [, secret] = location.hash.match(/^#([\w-]{43})(?![\w-])/) ?? [];
  return `${location.hostname}:${location.port || 443}${secret ? `#.${secret}` : ''}`;
}

// Files live in memory. Each of the player's is copied to the browser's database once it is complete: then it gets its
// name. Other pages of the game read it from there.
let savings = null;
try {
  savings = new BroadcastChannel('savings');
} catch (error) {
  warn(error);  // nothing can be kept
}
const table = 'FILE_DATA';  // of emscripten's IDBFS, whose database this is

function openHome() {
  FS.mkdir(home);
  FS.mount(IDBFS, {}, home);
  addRunDependency('home');
  readHome(() => removeRunDependency('home'));
  const rename = FS.rename;
  FS.rename = (from, to) => {
    rename(from, to);
    if (!to.startsWith(home)) return;
    unkept.add(to);
    keepFiles([to]);
  };
  // There may be room by now, and newer files of another page.
  setInterval(() => {
    if (unkept.size) readHome(() => keepFiles([...unkept]));
  }, 10_000);
  savings?.addEventListener('message', () => readHome());
  // A page that slept may have heard nothing.
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) readHome();
  });
}

// Browsers close the database of a page that sleeps, or whose data the player clears. Safari opens it again only for a
// new frame in the page: what has failed is tried once more from there.
function openTable(mode, use, done, giveUp = null) {
  const fail = error => {
    delete IDBFS.dbs[home];  // else it would be taken for open
    if (giveUp) {
      giveUp();
      return done(error ?? 'The browser gives no reason.');
    }
    const frame = document.createElement('iframe');
    const {indexedDB} = IDBFS;
    frame.onload = () => {
      IDBFS.indexedDB = () => frame.contentWindow.indexedDB;
      openTable(mode, use, done, () => {
        IDBFS.indexedDB = indexedDB;
        frame.remove();
      });
    };
    document.head.append(frame);  // unseen, and it stays when the game ends
  };
  IDBFS.getDB(home, (error, database) => {
    let access;
    try {
      access = database?.transaction(table, mode);
    } catch (closed) {
      error = closed;
    }
    if (!access) return fail(error);
    access.oncomplete = () => done();
    access.onabort = () => fail(access.error);
    use(access.objectStore(table));
  });
}

// Takes what is newer than the files here.
function readHome(done = () => {}) {
  openTable('readonly', files => {
    files.openCursor().onsuccess = ({target: {result: entry}}) => {
      if (!entry) return;
      const own = FS.analyzePath(entry.key).object;
      if (!own || own.timestamp < entry.value.timestamp) IDBFS.storeLocalEntry(entry.key, entry.value, warn);
      entry.continue();
    };
  }, error => {
    if (error) {
      console.warn(`Nothing can be kept. ${error}`);
      FS.chmod(home, 0o555);  // so the game finds no place for its folder, and tells the player
    }
    done();
  });
}

// What the browser has not taken yet. Where it has no room, it is asked again and again.
const unkept = new Set();
let areKept = true;

function keepFiles(paths) {
  openTable('readwrite', files => {
    for (const path of paths) {
      // Folders are read before what is in them.
      for (let end = path.indexOf('/', home.length + 1); ; end = path.indexOf('/', end + 1)) {
        const part = end < 0 ? path : path.slice(0, end);
        IDBFS.loadLocalEntry(part, (_, entry) => entry && files.put(entry, part));
        if (end < 0) break;
      }
    }
  }, error => {
    if (error) {
      if (areKept) console.warn(`${error}`);  // with the error itself, the console would keep its frame
      areKept = false;
      paths.forEach(path => unkept.add(path));  // an older one may just have been taken
    } else {
      paths.forEach(path => unkept.delete(path));
      areKept ||= !unkept.size;
      savings.postMessage(null);
    }
  });
}

function warn(error) {
  if (error) console.warn(error);
}

// Whether it is true. The newer way would only tell later, and is closed to pages without a certificate.
function copy(text) {
  const fill = event => {
    event.preventDefault();
    event.clipboardData.setData('text/plain', text);
  };
  document.addEventListener('copy', fill);
  const isCopied = document.execCommand('copy');
  document.removeEventListener('copy', fill);
  return isCopied;
}

// The game asks again and again until the file is there.
const asked = new Set();
async function fetchFile(path) {
  if (asked.has(path)) return;
  asked.add(path);
  try {
    const answer = await fetch(path.slice(1));
    if (!answer.ok) throw new Error(`${path}: ${answer.status}`);
    const content = new Uint8Array(await answer.arrayBuffer());
    FS.mkdirTree(path.slice(0, path.lastIndexOf('/')));
    FS.writeFile(path, content);
  } catch (error) {
    console.warn(error);
    setTimeout(() => asked.delete(path), 10_000);
  }
}

// In full screen the game also gets the keys that browsers keep for themselves, such as Ctrl+1 and Escape.
async function fillScreen(on) {
  if (on) {
    await document.documentElement.requestFullscreen().catch(console.warn);
    await navigator.keyboard?.lock().catch(() => {});
  } else {
    document.exitFullscreen().catch(console.warn);
  }
}
// SDL would take it for its own doing, and no longer follow the size of the page.
document.addEventListener('fullscreenchange', event => event.stopImmediatePropagation());
window.addEventListener('keydown', event => {
  if (event.code === 'F11') {
    event.preventDefault();
    if (!event.repeat) fillScreen(!document.fullscreenElement);
  }
});

// SDL looks at the pixels of the screen only when the page has another size.
(function followPixels() {
  window.dispatchEvent(new Event('resize'));
  matchMedia(`(resolution: ${devicePixelRatio}dppx)`).addEventListener('change', followPixels, {once: true});
})();

// Only a real field brings a phone's keyboard and its ways to paste. This one lies unseen over the one that the game
// draws and a finger has chosen.
const field = document.getElementById('field');
let isWriting = false;
let writing = null;  // what the game has not heard yet

// Everything in pixels of the canvas, from its lower left corner.
function placeField(x, y, width, height, margin, letters, isPassword) {
  const scale = canvas.clientWidth / canvas.width;
  // Browsers enlarge the page for smaller letters.
  const size = Math.max(16, letters * scale);
  Object.assign(field.style, {
    left: `${x * scale}px`, top: `${(canvas.height - y - height) * scale}px`, width: `${width * scale}px`,
    height: `${height * scale}px`, padding: `0 ${margin * scale}px`, fontSize: `${size}px`,
  });
  field.type = isPassword ? 'password' : 'text';
  field.hidden = false;
  isWriting = true;
  keepInSight();
}

// The game counts in bytes.
const bytesBefore = end => new TextEncoder().encode(field.value.slice(0, end)).length;
const lettersBefore = (text, bytes) => new TextDecoder().decode(new TextEncoder().encode(text).slice(0, bytes)).length;

function fillField(text, start, end) {
  field.value = text;
  field.setSelectionRange(lettersBefore(text, start), lettersBefore(text, end));
  writing = null;
}

function noteWriting() {
  if (isWriting) {
    writing = {text: field.value, start: bytesBefore(field.selectionStart), end: bytesBefore(field.selectionEnd)};
  }
}
field.addEventListener('input', noteWriting);
document.addEventListener('selectionchange', () => {
  if (document.activeElement === field) noteWriting();
});

function takeWriting() {
  const news = writing;
  writing = null;
  return news;
}

// A finger on the field is still the game's: it may scroll, or mean what has come to lie there.
for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel']) {
  field.addEventListener(type, event => {
    event.stopPropagation();
    canvas.dispatchEvent(new TouchEvent(type, event));
    if (!isWriting) event.preventDefault();  // else the canvas would hear of a click, too
  });
}

// Phones show their keyboard only for what gets the focus while a finger is lifted.
function openKeyboard() {
  if (isWriting) field.focus({preventScroll: true});
}

function endWriting() {
  isWriting = false;
  writing = null;
  field.hidden = true;
  canvas.focus({preventScroll: true});
  keepInSight();
}

// The player has put the keyboard away, and hasn't just left for another page.
field.addEventListener('blur', () => {
  if (isWriting && document.activeElement !== field) press('Escape', 27);
});

// It edits by itself; these mean something to the game.
const meant = {Enter: 13, Escape: 27, Tab: 9};
for (const type of ['keydown', 'keypress', 'keyup']) {
  field.addEventListener(type, event => {
    event.stopPropagation();
    if (event.key in meant) {
      event.preventDefault();
      if (type === 'keydown') press(event.key, meant[event.key], event.shiftKey);
    }
  });
}

// A keyboard covers half of a phone, without telling the page's size.
function keepInSight() {
  const view = window.visualViewport;
  const below = isWriting ? field.offsetTop + field.offsetHeight + 8 - view.offsetTop - view.height : 0;
  document.body.style.transform = below > 0 ? `translateY(${-below}px)` : '';
}
for (const type of ['resize', 'scroll']) {
  window.visualViewport.addEventListener(type, keepInSight);
}

// Many phones name no place for their keys, by which SDL goes.
function press(key, keyCode, shiftKey = false) {
  for (const type of ['keydown', 'keyup']) {
    window.dispatchEvent(new KeyboardEvent(type, {key, code: key, keyCode, shiftKey}));
  }
}

// SDL takes the number pad and the key beside the left Shift for function keys, and would keep back what they write.
window.addEventListener('keydown', event => {
  const isMistaken = event.location === KeyboardEvent.DOM_KEY_LOCATION_NUMPAD || event.code === 'IntlBackslash';
  if (isMistaken && event.key.length === 1 && !event.ctrlKey) event.preventDefault = () => {};
}, true);

// On a Mac, nobody tells when a key is let go beside Command: then all are, once that is.
const held = new Set();
window.addEventListener('keydown', event => held.add(event.code));
window.addEventListener('keyup', event => {
  held.delete(event.code);
  if (event.key === 'Meta') held.forEach(code => window.dispatchEvent(new KeyboardEvent('keyup', {code})));
});

// There, Command edits as Ctrl does elsewhere. The game only knows that.
window.addEventListener('keydown', event => {
  const edits = event.metaKey && 'ACX'.includes(String.fromCharCode(event.keyCode));
  if (!edits || !navigator.platform.startsWith('Mac')) return;
  event.stopImmediatePropagation();
  event.preventDefault();
  const control = {code: 'ControlLeft', keyCode: 17};
  window.dispatchEvent(new KeyboardEvent('keydown', control));
  press(event.code, event.keyCode);
  window.dispatchEvent(new KeyboardEvent('keyup', control));
});

// What is pasted arrives as if it were typed. Without the key, as the game would take that for itself.
window.addEventListener('keydown', event => {
  if (event.code === 'KeyV' && (event.ctrlKey || event.metaKey)) event.stopImmediatePropagation();
});
document.addEventListener('paste', event => {
  if (event.target === field) return;
  for (const letter of event.clipboardData.getData('text')) {
    window.dispatchEvent(new KeyboardEvent('keypress', {charCode: letter.codePointAt(0)}));
  }
});

// A battle is lost with its page. Phones go back when a finger comes from the edge, where the game has its buttons: then
// there is this entry to go back from, and the battle's menu opens.
let lasting;
function keepBattle(isOn) {
  isInBattle = isOn;
  if (isOn && history.state !== 'battle') history.pushState('battle', '');
  // Some browsers forget after a week what they weren't asked to keep, and pass the question on: now it has a reason.
  if (!isOn) lasting ??= navigator.storage?.persist?.().catch(warn);
}
window.addEventListener('popstate', () => {
  if (isInBattle) {
    keepBattle(true);
    press('Escape', 27);
  }
});

// Ctrl+W closes a page at once, and is next to the keys for groups and the camera.
let holdsControl = false;
for (const type of ['keydown', 'keyup', 'pointermove']) {
  window.addEventListener(type, event => { holdsControl = event.ctrlKey; });
}
window.addEventListener('beforeunload', event => {
  if (holdsControl || isInBattle) event.preventDefault();
});

// Else the browser takes Escape for itself when it frees the pointer, and whoever drives a unit couldn't step out.
let released = true;
let wantsPointer = false;
const freePointer = document.exitPointerLock?.bind(document);  // phones have none
if (freePointer) document.exitPointerLock = () => {
  released = true;
  wantsPointer = false;
  freePointer();
};
document.addEventListener('pointerlockchange', () => {
  if (!document.pointerLockElement && !released && document.hasFocus()) {
    press('Escape', 27);
  }
  released = !document.pointerLockElement;
});

// Just after it was freed, a browser refuses the pointer: the next click takes it.
const takePointer = canvas.requestPointerLock?.bind(canvas);
if (takePointer) canvas.requestPointerLock = () => {
  wantsPointer = true;
  takePointer()?.catch(warn);
};
canvas.addEventListener('mousedown', () => {
  if (wantsPointer && !document.pointerLockElement) canvas.requestPointerLock();
});

// Sound needs a tap, a click or a key, and again after a phone call. A hidden page is silent.
for (const type of ['touchend', 'click', 'keydown', 'visibilitychange']) {
  window.addEventListener(type, () => {
    if (!window.AL?.currentCtx) return;
    const {audioCtx: sound, gain} = AL.currentCtx;
    if (document.hidden) {
      gain.disconnect();
      if (!goesOnUnseen) sound.suspend();
    } else {
      gain.connect(sound.destination);
      if (sound.state !== 'running') sound.resume().catch(warn);
    }
  }, true);
}

// Chromium doesn't tell a page that it is hidden by one that can reach back to it.
const openPage = window.open.bind(window);
window.open = (address, place) => openPage(address, place, 'noopener');

canvas.addEventListener('contextmenu', event => event.preventDefault());

// Two fingers that spread on a touchpad turn the wheel a little, beside a Ctrl that nobody holds: so many times as much
// brings the ground as near as they ask for. In Safari, they would enlarge the page.
window.addEventListener('wheel', event => {
  if (event.ctrlKey && !holdsControl) Object.defineProperty(event, 'deltaY', {value: 6 * event.deltaY});
}, true);
for (const type of ['gesturestart', 'gesturechange']) {
  window.addEventListener(type, event => event.preventDefault());
}

// Starting again would change nothing here, and loading would take a while to find that out.
if (!window.WebAssembly?.Exception || !document.createElement('canvas').getContext('webgl2')) {
  tell('This browser can\'t show Ordovan: it has no WebGL 2, or is too old. Please update it, switch on its hardware ' +
    'acceleration, or try another one, such as Firefox or Chrome.');
  window.stop();
}

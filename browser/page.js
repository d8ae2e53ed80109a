// What the page does for the game: it starts it, keeps its files, fetches its sounds and gives it the whole screen.

const state = document.getElementById('state');
const canvas = document.getElementById('canvas');
const home = '/libsdl';  // below it SDL puts the game's folder

var Module = {
  canvas,
  // ?desert&7&hard goes straight to a battle, as on a desktop.
  arguments: location.search.slice(1).split('&').filter(Boolean).map(decodeURIComponent),
  setStatus: text => { state.textContent = text; },
  preRun: [openHome],
  onRuntimeInitialized: () => {
    state.remove();
    fullscreen.hidden = !document.fullscreenEnabled;
  },
  onAbort: reason => {
    state.textContent = `Ordovan can't go on: ${reason}`;
    document.body.append(state);
  },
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
};

// Files live in memory. Each of the player's is copied to the browser's database once it is complete: then it gets its
// name. Other pages of the game read it from there.
const savings = new BroadcastChannel('savings');
const table = 'FILE_DATA';  // of emscripten's IDBFS, whose database this is

function openHome() {
  FS.mkdir(home);
  FS.mount(IDBFS, {}, home);
  addRunDependency('home');
  readHome(() => removeRunDependency('home'));
  const rename = FS.rename;
  FS.rename = (from, to) => {
    rename(from, to);
    if (to.startsWith(home)) keepFile(to);
  };
  savings.onmessage = () => readHome();
  // A page that slept may have heard nothing.
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) readHome();
  });
}

// Takes what is newer than the files here.
function readHome(done = () => {}) {
  IDBFS.getDB(home, (error, database) => {
    if (error) {
      console.warn('Nothing can be kept:', error);
      done();
      return;
    }
    const reading = database.transaction(table);
    reading.oncomplete = reading.onabort = () => done();
    reading.objectStore(table).openCursor().onsuccess = ({target: {result: entry}}) => {
      if (!entry) return;
      const own = FS.analyzePath(entry.key).object;
      if (!own || own.timestamp < entry.value.timestamp) IDBFS.storeLocalEntry(entry.key, entry.value, warn);
      entry.continue();
    };
  });
}

let lasting;
function keepFile(path) {
  IDBFS.getDB(home, (error, database) => {
    if (error) return;
    const writing = database.transaction(table, 'readwrite');
    // Folders are read before what is in them.
    for (let end = path.indexOf('/', home.length + 1); ; end = path.indexOf('/', end + 1)) {
      const part = end < 0 ? path : path.slice(0, end);
      IDBFS.loadLocalEntry(part, (_, entry) => writing.objectStore(table).put(entry, part));
      if (end < 0) break;
    }
    writing.oncomplete = () => savings.postMessage(null);
    writing.onabort = () => console.warn(writing.error);
  });
  // Some browsers forget after a week what they weren't asked to keep.
  lasting ??= navigator.storage?.persist?.().catch(warn);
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

// The game asks again until the file is there.
const asked = new Set();
async function fetchFile(path) {
  if (asked.has(path)) return;
  asked.add(path);
  const answer = await fetch(path.slice(1)).catch(() => null);
  if (answer?.ok) {
    FS.mkdirTree(path.slice(0, path.lastIndexOf('/')));
    FS.writeFile(path, new Uint8Array(await answer.arrayBuffer()));
  }
}

// In full screen the game also gets the keys that browsers keep for themselves, such as Ctrl+1 and Escape.
const fullscreen = document.getElementById('fullscreen');
async function toggleFullscreen() {
  if (document.fullscreenElement) {
    document.exitFullscreen();
  } else {
    await document.documentElement.requestFullscreen();
    await navigator.keyboard?.lock().catch(() => {});
  }
  canvas.focus();
}
fullscreen.addEventListener('click', toggleFullscreen);
// SDL would take it for its own doing, and no longer follow the size of the page.
document.addEventListener('fullscreenchange', event => event.stopImmediatePropagation());
window.addEventListener('keydown', event => {
  if (event.code === 'F11') {
    event.preventDefault();
    toggleFullscreen();
  }
});

// What is pasted arrives as if it were typed. Without the key, as the game would take that for itself.
window.addEventListener('keydown', event => {
  if (event.code === 'KeyV' && (event.ctrlKey || event.metaKey)) event.stopImmediatePropagation();
});
document.addEventListener('paste', event => {
  for (const letter of event.clipboardData.getData('text')) {
    window.dispatchEvent(new KeyboardEvent('keypress', {charCode: letter.codePointAt(0)}));
  }
});

// Ctrl+W closes a page at once, and is next to the keys for groups and the camera.
let holdsControl = false;
for (const type of ['keydown', 'keyup', 'pointermove']) {
  window.addEventListener(type, event => { holdsControl = event.ctrlKey; });
}
window.addEventListener('beforeunload', event => {
  if (holdsControl) event.preventDefault();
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
    for (const type of ['keydown', 'keyup']) {
      window.dispatchEvent(new KeyboardEvent(type, {key: 'Escape', code: 'Escape', keyCode: 27}));
    }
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
    const sound = window.AL?.currentCtx?.audioCtx;
    if (document.hidden) sound?.suspend();
    else if (sound?.state !== 'running') sound?.resume().catch(warn);
  }, true);
}

// A drawing context comes back only to those who ask for it, and without what was switched on in it.
canvas.addEventListener('webglcontextlost', event => event.preventDefault());
canvas.addEventListener('webglcontextrestored', () => {
  const context = canvas.getContext('webgl2');
  context.getSupportedExtensions().forEach(name => context.getExtension(name));
});
canvas.addEventListener('contextmenu', event => event.preventDefault());

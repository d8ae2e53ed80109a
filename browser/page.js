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
  copy: text => navigator.clipboard?.writeText(text).catch(console.warn),
};

// Files live in memory. The player's are brought from the browser's database, and copied there whenever one is complete:
// then it gets its name.
function openHome() {
  FS.mkdir(home);
  FS.mount(IDBFS, {}, home);
  addRunDependency('home');
  FS.syncfs(true, error => {
    if (error) console.warn(error);
    removeRunDependency('home');
  });
  const rename = FS.rename;
  FS.rename = (from, to) => {
    rename(from, to);
    if (to.startsWith(home)) keepHome();
  };
}

// One copy at a time; what changes meanwhile is copied after it.
let copying = false;
let copyAgain = false;
function keepHome() {
  copyAgain = copying;
  if (copying) return;
  copying = true;
  // Not before the game has written all that it has to write now: half of it can't be copied.
  queueMicrotask(() => {
    copyAgain = false;
    FS.syncfs(false, error => {
      if (error) console.warn(error);
      copying = false;
      if (copyAgain) keepHome();
    });
  });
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
const exitPointerLock = document.exitPointerLock.bind(document);
document.exitPointerLock = () => {
  released = true;
  exitPointerLock();
};
document.addEventListener('pointerlockchange', () => {
  if (!document.pointerLockElement && !released && document.hasFocus()) {
    for (const type of ['keydown', 'keyup']) {
      window.dispatchEvent(new KeyboardEvent(type, {key: 'Escape', code: 'Escape', keyCode: 27}));
    }
  }
  released = !document.pointerLockElement;
});

// A drawing context comes back only to those who ask for it.
canvas.addEventListener('webglcontextlost', event => event.preventDefault());
canvas.addEventListener('contextmenu', event => event.preventDefault());

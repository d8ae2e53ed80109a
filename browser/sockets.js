// The browser's own connections, for src/Networking/Sockets/Browser. The game looks once a frame whether something has
// come, and knows each connection by a number.

const connections = new Map();
let lastConnection = 0;

function keep(connection) {
  connections.set(++lastConnection, connection);
  return lastConnection;
}

// Copies the next message into the game's memory if `place` is given; answers its size, or -1 without one.
function takeBytes(waiting, place) {
  if (!waiting.length) return -1;
  if (place) HEAPU8.set(waiting.shift(), place);
  return place ? 0 : waiting[0].length;
}

Module.connections = {
  close: number => {
    connections.get(number).end();
    connections.delete(number);
  },
  take: (number, place) => takeBytes(connections.get(number).arrived, place),

  ask(url, method, credentials, body, patience, [versionHeader, version]) {
    const ending = new AbortController();
    setTimeout(() => ending.abort(), patience);
    // Whoever lets go of the answer has asked all the same: a player who signs out, for one.
    const call = {arrived: [], status: 0, time: NaN, end: () => {}};
    const headers = {Accept: 'application/json', [versionHeader]: version};
    if (credentials) headers.Authorization = credentials;
    if (body) headers['Content-Type'] = 'application/json';
    // What is told while the page closes arrives all the same.
    const keepalive = method === 'POST';
    const options = {method, headers, body: body || undefined, redirect: 'error', cache: 'no-store', keepalive};
    fetch(url, {...options, signal: ending.signal})
      .then(async answer => {
        const bytes = new Uint8Array(await answer.arrayBuffer());
        const isJson = (answer.headers.get('Content-Type') || '').startsWith('application/json');
        call.status = answer.status;
        call.time = Date.parse(answer.headers.get('Date')) / 1000;
        call.isUsable = isJson || !bytes.length;
        call.arrived.push(bytes);
      })
      .catch(() => call.arrived.push(new Uint8Array()))
      .then(goOnUnseen);
    return keep(call);
  },
  // 0 when nobody answered, -1 when the answer is no JSON.
  status: number => connections.get(number).isUsable === false ? -1 : connections.get(number).status,
  time: number => connections.get(number).time,

  open(url, mostWaiting) {
    const socket = new WebSocket(url);
    socket.binaryType = 'arraybuffer';
    const connection = {socket, arrived: [], areTexts: [], early: [], reason: '', end: () => socket.close()};
    socket.onopen = () => {
      callBack();
      connection.early.forEach(message => socket.send(message));
      connection.early = [];
    };
    socket.onmessage = ({data}) => {
      const isText = typeof data === 'string';
      connection.areTexts.push(isText);
      connection.arrived.push(isText ? new TextEncoder().encode(data) : new Uint8Array(data));
      if (connection.arrived.reduce((sum, bytes) => sum + bytes.length, 0) > mostWaiting) socket.close();
      goOnUnseen();
    };
    socket.onclose = event => { connection.reason = event.reason; };
    return keep(connection);
  },
  state: number => connections.get(number).socket.readyState,
  reason: number => connections.get(number).reason,
  isText: number => connections.get(number).areTexts.shift(),
  send(number, message, most) {
    const {socket, early} = connections.get(number);
    const size = message.length;
    if (socket.readyState > WebSocket.OPEN || socket.bufferedAmount + size > most) return false;
    if (socket.readyState === WebSocket.OPEN) socket.send(message);
    else early.push(message);
    return true;
  },
};

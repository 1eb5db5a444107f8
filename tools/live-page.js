// `npm run dev` puts this into the page, before the client.

new EventSource('/live/builds').onmessage = () => location.reload();

// The client runs as in production, so that overrides, rights and error reports stay on.
// There it silences the log and takes over the error output. Here both go on writing.
const { log, error } = console;
let report;
const writeAndReport = (...values) => {
  error(...values);
  report?.(...values);
};
Object.defineProperties(console, {
  log: { get: () => log, set: () => {} },
  error: { get: () => writeAndReport, set: (hook) => (report = hook) },
});

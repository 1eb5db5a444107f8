// `npm run dev` puts this into the page, before the client.

new EventSource('/live/builds').onmessage = () => location.reload();

// The client runs in production mode, so that the organisation's field rules, rights and error
// reports work. That mode replaces `console.log` and `console.error`. This keeps both writing.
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

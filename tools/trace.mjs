// node tools/trace.mjs dist/maps/<name> < report
// Prints an error report with places in the source, instead of places in the built files.
import { existsSync, readFileSync } from 'node:fs';
import { SourceMap } from 'node:module';

const PLACE = /[^\s(@]*?([\w-]+\.js):(\d+):(\d+)/g;
const maps = {};

const report = readFileSync(0, 'utf8').replace(PLACE, (place, file, line, column) => {
  const path = `${process.argv[2]}/${file}.map`;
  if (!existsSync(path)) return place;
  const map = (maps[file] ??= new SourceMap(JSON.parse(readFileSync(path, 'utf8'))));
  const { originalSource, originalLine, originalColumn } = map.findEntry(line - 1, column - 1);
  return originalSource ? `${originalSource}:${originalLine + 1}:${originalColumn + 1}` : place;
});
process.stdout.write(report);

// `npm run sync` gives both phone projects the version of package.json.
import { readFileSync, writeFileSync } from 'node:fs';

const { version } = JSON.parse(readFileSync('package.json', 'utf8'));
const places = {
  'android/app/build.gradle': /(?<=versionName ")[^"]*/g,
  'ios/App/App.xcodeproj/project.pbxproj': /(?<=MARKETING_VERSION = )[^;]*/g,
};
for (const [path, place] of Object.entries(places)) {
  writeFileSync(path, readFileSync(path, 'utf8').replace(place, version));
}

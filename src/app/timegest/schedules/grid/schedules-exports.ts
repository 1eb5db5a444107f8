import type { Dayjs } from 'dayjs';
import { KelNgDateService } from '@framework/dates/date-service';
import { SCHEDULE_USERS_PATH } from '../schedules-service';

const ROOM_BELOW_PX = 285;

/**
 * The styles that a picture needs. `html-to-image` copies each style to each element, and with all
 * of them a picture of a month takes many seconds.
 */
const DRAWN_STYLES =
  /^(align|justify|background-(color|image|position|repeat|size|clip)|border-(top|right|bottom|left)|box|color$|content$|(column|row)-gap|display|flex|font-(family|size|weight|feature)|grid|(min-|max-)?(width|height)|letter|line-height|(margin|padding)-(top|right|bottom|left)|opacity|order|overflow-[xy]|position$|top|right|bottom|left|text-(align|overflow|wrap)|transform$|visibility|white-space|z-index)/;

/** The address at which the spreadsheet service finds the schedules of these employees. */
export function dataAddress(
  server: string,
  employees: string[],
  [start, end]: [string, string],
  schedule: string,
  type: string,
): string {
  const query = [
    ...employees.map((employee) => `parr_cad_nre=${employee}`),
    `pv_dt_ini=${start}&pv_dt_fim=${end}`,
    `pv_cd_horario=${schedule}&pv_tp_horario=${type}&pv_show_info=Y`,
  ];
  return encodeURI(`${server}${SCHEDULE_USERS_PATH}?${query.join('&')}`);
}

/** A picture of the element, taken when the page's animations have ended, except endless ones. */
export async function pictureOf(element: HTMLElement, taken: Dayjs): Promise<File> {
  const { toBlob } = await import('html-to-image');
  const ending = document
    .getAnimations()
    .filter(({ effect }) => effect?.getTiming().iterations !== Infinity);
  await Promise.allSettled(ending.map(({ finished }) => finished));

  const picture = await toBlob(element, {
    height: element.offsetHeight + ROOM_BELOW_PX,
    includeStyleProperties: [...getComputedStyle(element)].filter((name) =>
      DRAWN_STYLES.test(name),
    ),
    fontEmbedCSS: await embeddedFonts(),
    backgroundColor: getComputedStyle(document.body).backgroundColor,
  });
  if (!picture) throw new Error('The picture is empty');
  const day = KelNgDateService.getDateStr(taken).replaceAll('-', '');
  return new File([picture], `HorárioEquipa_${day}.jpeg`, { type: picture.type });
}

/**
 * The page's fonts, with the font files embedded. `html-to-image` could find them by itself, but
 * would set a base address, which our content security policy forbids.
 */
async function embeddedFonts(): Promise<string> {
  const faces = [...document.styleSheets]
    .filter(({ href }) => !href || href.startsWith(location.origin))
    .flatMap((sheet) => [...sheet.cssRules])
    .filter((rule) => rule instanceof CSSFontFaceRule);
  const embedded = faces.map(async ({ cssText, parentStyleSheet }) => {
    const path = /url\("?([^")]+)/.exec(cssText)?.[1];
    if (!path) return '';
    const reply = await fetch(new URL(path, parentStyleSheet?.href ?? location.href));
    const bytes = Array.from(new Uint8Array(await reply.arrayBuffer()), (byte) =>
      String.fromCharCode(byte),
    );
    return cssText.replace(/src:[^;]+/, `src: url(data:font/woff2;base64,${btoa(bytes.join(''))})`);
  });
  return (await Promise.all(embedded)).join('\n');
}

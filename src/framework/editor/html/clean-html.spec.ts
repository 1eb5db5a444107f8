import { cleanHtml, showsSomething } from './clean-html';
import { escapeHtml, unescapeHtml } from './html-references';

describe('cleanHtml', () => {
  it.each([
    ['a<script>alert(1)</script>', 'a'],
    ['<img src="x" onerror="alert(1)">', '<img src="x">'],
    ['<a href=" java\nscript:alert(1)">a</a>', '<a>a</a>'],
    ['a<iframe src="https://example.org"></iframe>', 'a'],
    ['a<style>body { display: none }</style>', 'a'],
    ['<form action="https://example.org">a<input type="password"><button></button></form>', 'a'],
    ['<p id="consent-0" class="cdk-overlay-container" tabindex="1">a</p>', '<p>a</p>'],
    ['a<svg><a href="javascript:alert(1)"><text>b</text></a></svg>', 'a'],
    ['<a href="www.a.pt">a</a>', '<a href="https://www.a.pt">a</a>'],
    ['<a href="/" target="x" rel="opener">a</a>', '<a href="/" target="x" rel="noopener">a</a>'],
  ])('disarms %s', (hostile, cleaned) => expect(cleanHtml(hostile)).toBe(cleaned));

  it.each([
    '<b><i><u><strike>a</strike></u></i></b>&nbsp;&amp;<br><hr>',
    '<div style="text-align: center;"><font color="#ff0000">a</font></div>',
    '<blockquote style="margin: 0 0 0 40px; border: none;"><ol><li>a</li></ol></blockquote>',
    '<a href="https://example.org/?a=1&amp;b=2" target="_blank">a</a><a href="mailto:a@b.c">b</a>',
    '<table><tbody><tr><td colspan="2"><img src="data:image/png;base64,AA=="></td></tr></tbody></table>',
  ])('keeps %s', (written) => expect(cleanHtml(written)).toBe(written));
});

it.each([
  ['<ul><li><br></li></ul>', false],
  ['<div>&nbsp; </div><hr><script>a</script>', false],
  ['<p><img src="a.png"></p>', true],
  ['<p>0</p>', true],
])('%s shows something: %s', (html, shows) => expect(showsSomething(html)).toBe(shows));

it('escapes five characters and restores them, even in text that looks escaped already', () => {
  const text = `&<>"' &lt;`;
  expect(escapeHtml(text)).toBe('&amp;&lt;&gt;&quot;&#39; &amp;lt;');
  expect(unescapeHtml(escapeHtml(text))).toBe(text);
});

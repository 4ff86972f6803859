/*
 * Runs markup through `clean` and `linksOf` and compares what is left exactly. One table covers
 * elements and attributes, another single styles; between them, a harmless text must come back
 * unchanged. The last test checks which link addresses survive, and in which order.
 */
import { expect, test } from 'vitest'
import { clean, linksOf } from './clean'

test.each([
  [
    'a form with its fields',
    '<form action="https://stranger.example"><label>Mật khẩu <input name="p"></label><button>Gửi</button></form>',
    'Mật khẩu Gửi',
  ],
  ['a field of another form', '<textarea form="x">a</textarea><select><option>b</select>', 'ab'],
  [
    'an image map',
    '<img src="https://a.example/1.png" usemap="#m"><map name="m"><area shape="default" href="https://stranger.example"></map>',
    '<img src="https://a.example/1.png">',
  ],
  ['a frame', '<iframe src="https://stranger.example"></iframe><object data="x"></object>', ''],
  [
    "a style sheet and the app's own classes",
    '<style>*{display:none}</style><p class="van-overlay" id="app" popover>a</p>',
    '<p>a</p>',
  ],
  ['a script', '<img src="x" onerror="alert(1)"><svg><a href="javascript:alert(1)">a</a></svg>', '<img src="x">'],
])('%s goes from a text', (_, html, left) => expect(clean(html)).toBe(left))

test('what a text needs stays', () => {
  // The text is written as a parser gives it back: without its `tbody`, one would be added and the
  // comparison would fail. The picture keeps its `data:` address because DOMPurify accepts that
  // scheme in the `src` of an `img`, whatever the address rule says.
  const text =
    '<h3 align="center">Ghi chú</h3><p>Gọi <b>trước</b> <font color="red">30 phút</font></p><ul><li>một</li></ul>' +
    '<table border="1"><tbody><tr><td colspan="2">hàng</td></tr></tbody></table><img src="data:image/png;base64,AAAA" alt="kho" width="40">'
  expect(clean(text)).toBe(text)
})

// `margin-top` is an allowed name, but `-500px` has a minus before a digit, so it goes while
// `36pt` stays.
test.each([
  ['position: fixed; inset: 0; z-index: 9999; color: red', 'color: red'],
  ['margin-top: -500px; margin-left: 36pt; font-weight: bold', 'margin-left: 36pt; font-weight: bold'],
  [
    'transform: scale(99); background-color: yellow; text-align: center',
    'background-color: yellow; text-align: center',
  ],
  ['font-family: sans-serif; white-space: pre-wrap', 'font-family: sans-serif; white-space: pre-wrap'],
])('the style "%s" becomes "%s"', (style, left) => {
  const box = document.createElement('div')
  box.innerHTML = clean(`<p style="${style}">a</p>`)
  expect(box.querySelector('p')!.style.cssText).toBe(`${left};`)
})

test('links lead to any app, run nothing in this one, and open no file of the phone', () => {
  const kept = [
    'https://a.example/1',
    'tel:0903 000 101',
    'viber://chat?number=1',
    'whatsapp://send',
    'maps:q=kho',
    'plxe://screens/app/home',
    'zalo:1',
  ]
  // Browsers skip leading blanks and control characters, and line breaks within a scheme, so the
  // second and third entries also count as `javascript:`. "#" passes the cleaning and is dropped
  // by `addressOf`.
  const gone = [
    'javascript:alert(1)',
    ' java\nscript:alert(1)',
    '\u0001JavaScript:alert(1)',
    'data:text/html,a',
    'vbscript:a',
    'file:///data/user/0/files/token.json',
    '#',
  ]
  expect(linksOf([...kept, ...gone].map(address => `<a href="${address}">a</a>`).join(''))).toEqual(kept)
})

import { htmlToPlainText, toCrlfLineBreaks } from './message-text';

it.each([
  ['a\r\nb', 'a\r\nb'],
  ['a\rb\nc', 'a\r\nb\r\nc'],
  ['a\n\rb', 'a\r\n\r\nb'],
])('writes the line breaks of %j as CR LF', (text, expected) => {
  expect(toCrlfLineBreaks(text)).toBe(expected);
});

it.each([
  ['', ''],
  ['<p>a</p><p>b</p>', 'ab'],
  ['Tom &amp; Zo&#235; &#60;3', 'Tom & Zoë <3'],
  [' one\n two<br>three', ' one\n twothree'],
])('finds the words in %j', (html, expected) => {
  expect(htmlToPlainText(html)).toBe(expected);
});

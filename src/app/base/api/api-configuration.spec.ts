/*
 * Runs a table of media type lists through both selectors, which must agree: the first JSON type
 * wins, else the first entry, and an empty list gives undefined.
 */
import { ApiConfiguration } from './api-configuration';

// 'application/json charset' isn't taken for JSON, since a parameter must follow a semicolon, and
// 'text/json' isn't either; so that row falls back to its first entry.
it.each([
  [[], undefined],
  [['text/plain', 'application/json', 'text/json'], 'application/json'],
  [['text/json', 'APPLICATION/JSON'], 'APPLICATION/JSON'],
  [['text/json', 'application/vnd.practice+json'], 'application/vnd.practice+json'],
  [['text/json', 'application/json; charset=utf-8'], 'application/json; charset=utf-8'],
  [['text/json', 'application/json charset'], 'text/json'],
  [['text/html'], 'text/html'],
])('chooses from %j', (types, chosen) => {
  const configuration = new ApiConfiguration();
  expect(configuration.selectHeaderAccept(types)).toBe(chosen);
  expect(configuration.selectHeaderContentType(types)).toBe(chosen);
});

/*
 * Checks how loose text becomes a whole page, how a whole page or any markup is recognised, and
 * which tags the scanner reports. Each table row pairs an input with its exact result, so a change
 * to a pattern or to the scanner's skipping rules shows up in the row that depends on it.
 */
import { expect, test } from 'vitest'
import { markupTags } from './markup'
import { ensureHtmlDocument, isWholeHtmlDocument, looksLikeHtml } from './whole-document'

const HEAD = '<head><meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"></head>'

// The third row loses its own doctype, and its head goes behind the whole html tag, though a
// quoted ">" stands inside it. The last row stays unchanged because even a head within a comment
// counts as one.
test.for([
  ['Soup', `<!DOCTYPE html><html>${HEAD}<body>Soup</body></html>`],
  ['<BODY class="a">Soup</BODY>', `<!DOCTYPE html><html>${HEAD}<BODY class="a">Soup</BODY></html>`],
  [
    ' <!doctype html SYSTEM "a"><html data-a=">" lang=de><body></body></html>',
    `<!DOCTYPE html><html data-a=">" lang=de>${HEAD}<body></body></html>`,
  ],
  ['<header>Soup</header>', `<!DOCTYPE html><html>${HEAD}<body><header>Soup</header></body></html>`],
  ['<!-- <head> --><p>', '<!-- <head> --><p>'],
])('%s as a page', ([text, page]) => {
  expect(ensureHtmlDocument(text as string)).toBe(page)
})

test.for([
  ['<!DOCTYPE html><html><head></head><body></body></html>', true],
  ['\n<!doctype HTML><HTML lang="en"><Head></HEAD><body class="a"></body></html>', true],
  ['<!DOCTYPE html><html><body></body></html>', false],
  ['<html><head></head><body></body></html>', false],
  ['', false],
  [undefined, false],
] as const)('%s is a whole page: %s', ([text, isWhole]) => {
  expect(isWholeHtmlDocument(text)).toBe(isWhole)
})

// A tag name must start with a letter right after "<", so "x<3" and "a < b" are plain text.
test.for([
  ['a < b or x<3', false],
  ['<3 > 2', false],
  ['a<br/>b', true],
  ['<my-part name="a">', true],
] as const)('%s holds markup: %s', ([text, holds]) => {
  expect(looksLikeHtml(text)).toBe(holds)
})

// An unclosed style or quoted value swallows all that follows, while an unclosed iframe still lets
// the b through.
test.for([
  ['<!-- <a> --><script>"<b>"</script><i>', 'script /script i'],
  ['<textarea><a></textarea ><?php <b> ?><!x <c>><i>', 'textarea /textarea i'],
  ['<iframe><a></iframe><iframe><b>', 'iframe /iframe iframe b'],
  ['<style><a>', 'style'],
  ['<a title="<b>" c=\'>\' d=e/f><i title="open><b>', 'a'],
  ['1 < 2 <</a/><B/>', '/a b'],
])('%s has the tags %s', ([html, tags]) => {
  expect([...markupTags(html as string)].map(({ isEnd, name }) => (isEnd ? `/${name}` : name)).join(' ')).toBe(tags)
})

test('attributes are known by name, value and place', () => {
  const html = `<a Href = "/x?a=1" b='"' c=d checked=''>`
  const [tag] = markupTags(html)
  expect(tag?.attributes.map(({ name, value, start, end }) => [name, value, html.slice(start, end)])).toEqual([
    ['href', '/x?a=1', '"/x?a=1"'],
    ['b', '"', `'"'`],
    ['c', 'd', 'd'],
    ['checked', '', "''"],
  ])
})

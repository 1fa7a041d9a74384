import { expect, test } from 'vitest'
import { injectFrameSafety } from '../safety/frame-safety'
import { FOREIGN_FRAME_MARKER, FOREIGN_FRAME_TAP_MARKER, standInForeignFrames } from './foreign-frames'
import { frameSizingScript, inlineFrameDocument, rewriteDocumentViewportUnits } from './inline-document'
import { rewriteViewportUnits } from './rewrite-viewport-units'
import { injectSchemeDefaults } from './scheme-defaults'

const NONCE = 'nonce-of-a-frame'
const vh = (amount: string) => `calc(${amount} * var(--orvek-reader-vh))`

test.for([
  ['height: 100vh', `height: ${vh('100')}`],
  ['top:-10vh;left:calc(2.5DVH + .5svh)', `top:${vh('-10')};left:calc(${vh('2.5')} + ${vh('.5')})`],
  ['a1vh 1.5.2vh 3vhx 10vw', 'a1vh 1.5.2vh 3vhx 10vw'],
  ['content: "100vh"; width: 1lvh', `content: "100vh"; width: ${vh('1')}`],
  [
    `content: '\\'2vh'; background: url( a2vh.png?3vh ) 4vh`,
    `content: '\\'2vh'; background: url( a2vh.png?3vh ) ${vh('4')}`,
  ],
  ["/* don't, 1vh */ height: 2vh", `/* don't, 1vh */ height: ${vh('2')}`],
  [`a: "open 1vh\nb: 2vh`, `a: "open 1vh\nb: ${vh('2')}`],
])('%s in a frame that grows', ([css, rewritten]) => {
  expect(rewriteViewportUnits(css as string)).toBe(rewritten)
})

test('viewport heights are rewritten in styles, and nowhere else', () => {
  const html = `<STYLE>a{top:1vh}</STYLE><p title="1vh" style="top:1vh">1vh</p><p style='top:1vh'><script>"<p style='top:1vh'>"</script>`
  expect(rewriteDocumentViewportUnits(html)).toBe(
    `<STYLE>a{top:${vh('1')}}</STYLE><p title="1vh" style="top:${vh('1')}">1vh</p><p style='top:${vh('1')}'><script>"<p style='top:1vh'>"</script>`,
  )
})

test('a document is prepared once', () => {
  const once = inlineFrameDocument(
    injectSchemeDefaults(injectFrameSafety('<p>Soup', { inline: true }), 'dark'),
    NONCE,
    800,
  )
  const twice = inlineFrameDocument(injectSchemeDefaults(injectFrameSafety(once), 'light'), NONCE, 600)
  expect(twice).toBe(once)
  const markers = ['data-orvek-sizing=', 'data-orvek-scheme-defaults=', 'data-orvek-safety=', '<p>Soup']
  expect(markers.map((marker) => once.indexOf(marker)).toSorted((a, b) => a - b)).toEqual(
    markers.map((marker) => once.indexOf(marker)),
  )
  expect(once).toMatch(/^<!doctype html><html lang="en"><head><script data-orvek-sizing="1">/)
  expect(() => frameSizingScript('a"b', 800)).toThrow('A frame sizing nonce is 8–64 letters, digits or dashes.')
})

const boxes = (html: string, note?: string) =>
  standInForeignFrames(html, note)
    .replace(/<script data-orvek-foreign-frame-tap.*?<\/script>/s, '[tap]')
    .replace(
      /<div data-orvek-foreign-frame="(.*?)".*?;width:(.*?);height:(.*?)"><strong>(.*?)<\/strong><span>(.*?)<\/span><\/div>/g,
      '[$1 $2×$3 $4, $5]',
    )

const PLAYER = 'https://www.player.example/a?b=1&amp;c=2'

test.for([
  [
    `a<iframe src="${PLAYER}" width=640 height=50%>none</iframe>b`,
    `a[${PLAYER} 640px×50% player.example embed, Note]b[tap]`,
  ],
  [
    "<IFRAME width='12ch' title='Tom &amp; Ida' src=//maps.example/>b",
    '[//maps.example/ 100%×200px Tom &amp; Ida, Note]b[tap]',
  ],
  [
    '<iframe src="https://a.example"></iframe><iframe src=https://b.example></body><p></body>',
    '[https://a.example 100%×200px a.example embed, Note][https://b.example 100%×200px b.example embed, Note]</body><p>[tap]</body>',
  ],
  [
    '<iframe src="/own"></iframe><iframe src="about:blank"></iframe>',
    '<iframe src="/own"></iframe><iframe src="about:blank"></iframe>',
  ],
  [
    `<script>"<iframe src='https://a.example'></iframe>"</script><!-- <iframe src="https://a.example"> -->`,
    `<script>"<iframe src='https://a.example'></iframe>"</script><!-- <iframe src="https://a.example"> -->`,
  ],
])('%s with boxes for embeds', ([html, shown]) => {
  expect(boxes(html as string, 'Note')).toBe(shown)
})

test('what a placeholder says is text, whatever its embed is called', () => {
  const html = standInForeignFrames(
    `<iframe src='https://a.example/"><script>run()</script>' title="<img src=x onerror=run()>">`,
  )
  expect(html).not.toMatch(/<img|<script>run/)
  expect(html).toContain(`${FOREIGN_FRAME_MARKER}="https://a.example/&quot;&gt;`)
  expect(html).toContain(FOREIGN_FRAME_TAP_MARKER)
})

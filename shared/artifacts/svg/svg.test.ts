import { expect, test } from 'vitest'
import { isDrawableSvg, readSvgFacts, svgFileName } from './svg-facts'

test.for([
  ['<svg viewBox="0 0 200 100">', { aspect: 2 }],
  [`<svg width="300px" height='150'>`, { aspect: 2, width: 300 }],
  ['<SVG viewbox="-5, 0 0,100" width=50 height="10">', { aspect: 16 / 9, width: 50 }],
  ['<svg stroke-width="3" width="100%">', { aspect: 16 / 9 }],
  ['<svg aria-label="Tides"><title> </title></svg>', { aspect: 16 / 9, title: 'Tides' }],
  ['<svg><g><title id="t">Sun &amp; Moon</title></g></svg>', { aspect: 16 / 9, title: 'Sun & Moon' }],
] as const)('%s', ([svg, facts]) => {
  expect(readSvgFacts(svg)).toEqual(facts)
})

test('its file is named by its title', () => {
  expect(['Solar System (draft)', 'Güneş', '太陽系', undefined].map(svgFileName)).toEqual([
    'solar-system-draft-.svg',
    'gunes.svg',
    '太陽系.svg',
    'illustration.svg',
  ])
})

test('only a whole svg tag can be drawn', () => {
  expect(['<svg>', '<SVG\n', '<svgs>', 'svg'].map(isDrawableSvg)).toEqual([true, true, false, false])
})

/*
 * Checks how written maps become places, which view a map starts with, and how an idle task runs
 * on the timer fallback. The parser is tested through its public entry alone, with a table of
 * texts and expected results. No map is drawn and no page is needed, as the functions under test
 * take and return plain values or callbacks.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { requestIdle } from './idle'
import { mapInitialView, parseMapSource } from './map-source'

const PARIS = { lat: 48.85, lng: 2.35 }
/**
 * Equal places stay separate markers and are not merged.
 */
const THREE_TIMES_PARIS = { markers: [PARIS, PARIS, PARIS] }
/**
 * `toEqual` compares the sentences too, so both errors must match those of the parser to the
 * letter.
 */
const NO_MAP = { error: 'Map needs a JSON object with a `markers` array.' }
const NO_PLACE = { error: 'Map `markers` need at least one {lat, lng} point.' }

// In the row with minutes, 48°51' is 48 + 51/60 = 48.85, and 2°21'W is 2 + 21/60 = 2.35, negated
// for west. `2.35E 48.85N` begins with the eastward number, so the pair is swapped to put latitude
// first.
test.for([
  ['```map\n[{"lat": 48.85, "lng": 2.35},]\n```', { markers: [PARIS] }],
  ['```yaml\n[{"lat": 48.85, "lng": 2.35}]\n```', NO_MAP],
  [
    '{"markers": null, "places": [{"coordinates": [48.85, 2.35], "name": "Paris"}]}',
    { markers: [{ ...PARIS, label: 'Paris' }] },
  ],
  ['[{"lat": " 48.85 ", "lon": "2.35", "label": 0}]', { markers: [{ ...PARIS, label: '0' }] }],
  ['[{"lat": "", "lng": " "}, {"lat": "x", "latitude": 1, "lng": 2}, null]', NO_PLACE],
  [
    '[{"title": "Paris", "coordinates": {"latitude": "48.85", "lng": 2.35}, "open": "till 6"}, {"name": "Atlantis"}]',
    { markers: [{ ...PARIS, label: 'Paris', description: 'Open: till 6' }], unplaced: ['Atlantis'] },
  ],
  ['{"stops": [{"location": "48.85, 2.35"}]}', { markers: [PARIS] }],
  [
    '{"title": "T", "center": ["10", 20], "zoom": 0, "markers": [{"lat": 48.85, "lng": 2.35}]}',
    { title: 'T', center: [10, 20], zoom: 0, markers: [PARIS] },
  ],
  ['{"title": 1, "center": {"lat": 1}, "zoom": "", "markers": [{"lat": 48.85, "lng": 2.35}]}', { markers: [PARIS] }],
  [
    '[{"position": "48.85° N, 2.35° E"}, {"coords": "2.35E 48.85N"}, {"position": "N 48.85 E 2.35"}]',
    THREE_TIMES_PARIS,
  ],
  [
    `[{"position": "48°51'N 2°21'W"}, {"lat": "48.85° S", "lng": "2.35°"}]`,
    {
      markers: [
        { lat: 48.85, lng: -2.35 },
        { lat: -48.85, lng: 2.35 },
      ],
    },
  ],
  [
    `{"type": "map", "markers": [{"lat": 48.85, "lng": 2.35}], "description": "By tram", "height": 400, "routes": [
      {"name": "Tram 28", "from": "Graça", "path": [[38.7, -9.1], [38.8, -9.2]], "stops": [{"name": "Sé", "lat": 1, "lng": 2}]},
      {"name": "Ferry", "ages": [5, 12]}
    ]}`,
    { markers: [PARIS], unplaced: ['By tram', 'Tram 28: from: Graça, stops: Sé', 'Ferry: ages: 5, 12'] },
  ],
  ['"a"', NO_MAP],
  ['{', NO_MAP],
] as const)('%s', ([text, map]) => {
  expect(parseMapSource(text)).toEqual(map)
})

// A centre outranks the places, and a zoom of 0 is kept, since only a missing one falls back to
// 11. With two places the zoom of 6 has no effect, because the bounds decide.
test('a map begins with its centre, its one place or all of them', () => {
  expect([
    mapInitialView([PARIS], [10, 20]),
    mapInitialView([PARIS], [10, 20], 0),
    mapInitialView([PARIS]),
    mapInitialView([PARIS, { lat: 1, lng: 2 }], undefined, 6),
    mapInitialView([]),
  ]).toEqual([
    { center: [10, 20], zoom: 11 },
    { center: [10, 20], zoom: 0 },
    { center: [48.85, 2.35], zoom: 13 },
    {
      bounds: [
        [48.85, 2.35],
        [1, 2],
      ],
    },
    { center: [20, 0], zoom: 4 },
  ])
})

// Runs after a failed test as well, so a faked clock can't leak into the next one.
afterEach(() => void vi.useRealTimers())

test('without idle callbacks the task runs at once, with its whole budget', () => {
  // `Date` is faked too, so no time passes between the start of the task and its question: 600 - 0
  // leaves 600.
  vi.useFakeTimers({ toFake: ['setTimeout', 'Date'] })
  // The time left is worked out when asked for, so the task reads it while it runs.
  const task = vi.fn((deadline: IdleDeadline) => [deadline.didTimeout, deadline.timeRemaining()])
  requestIdle(task, { timeout: 600 })
  vi.advanceTimersByTime(1)
  expect(task).toHaveReturnedWith([false, 600])
})

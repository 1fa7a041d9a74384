/*
 * Checks the reading side of a presentation without drawing anything: how a loosely written value
 * becomes a deck, how themes become colours, which layout and drawing a slide gets, and how large
 * its stage is. Most cases are rows of a table that pair an input with its result. Decks and
 * slides are compared with `toMatchObject`, so a row names only the fields it is about, and
 * further ones don't fail it.
 */
import { expect, test } from 'vitest'
import { columnsOf, readDeck, type Slide } from './deck-data'
import { deckPalette, mergeDeckTheme, slideSurfaceStyle, templateTheme } from './deck-theme'
import { slideDrawingOf, slideLayoutOf } from './slide-layout'
import { readableStage, resolveSlideSize, slideStageSize } from './slide-size'

const slides = [{ title: 'One' }]
/**
 * Written out again because `deck-data` keeps its default to itself. The two have to change
 * together.
 */
const DEFAULT_THEME = { primaryColor: '#2563eb', secondaryColor: '#1e40af' }

// Each row holds a name, the written value and the part of the deck that it has to give, or
// undefined where no deck can be read. The outer title wins over the inner one, while theme, size
// and slides are taken from the inner record first. In the row about words, the subtitle is
// missing from `about` because the first slide already says it.
test.for<[string, unknown, unknown]>([
  ['a bare list', slides, { slides, theme: DEFAULT_THEME }],
  [
    'slides at the top, where the inner ones are null',
    { presentation: { slides: null, title: 'In' }, slides },
    { slides, title: 'In' },
  ],
  [
    'the inner theme and size first',
    {
      title: 'Out',
      theme: {},
      presentation: { slides, title: 'In', theme: { preset: 'bold' }, slideSize: { preset: '4:3' } },
    },
    { slides, title: 'Out', theme: { preset: 'bold' }, slideSize: { preset: '4:3' } },
  ],
  [
    'words that stand on no slide',
    {
      title: 'Tides',
      subtitle: 'On one slide',
      author: 'Mara',
      total_slides: 1,
      slides: [{ title: 'One', subtitle: 'On one slide', speakerNotes: 'Greet them' }],
    },
    { about: 'Author: Mara', slides: [{ title: 'One', extra: { notes: 'Greet them' } }] },
  ],
  [
    'two sides with titles of their own',
    { slides: [{ left_title: 'For', left_content: ['Fast'], right: { heading: 'Against', points: 'Dear' } }] },
    {
      slides: [
        {
          extra: {
            columns: [
              { title: 'For', bullets: ['Fast'] },
              { title: 'Against', bullets: ['Dear'] },
            ],
          },
        },
      ],
    },
  ],
  ['a slide that is no record', ['text', ...slides], { slides: [{}, ...slides] }],
  ['slides that are a text', { slides: 'One' }, undefined],
  ['slides that are a record', { slides: {} }, undefined],
  ['nothing', undefined, undefined],
])('a deck from %s', ([, value, deck]) => {
  // `toMatchObject` needs an object to compare with, so the rows without a deck go their own way.
  if (deck === undefined) expect(readDeck(value)).toBeUndefined()
  else expect(readDeck(value)).toMatchObject(deck as object)
})

test('a deck’s own colours lie over its template, and what is no colour never reaches a style', () => {
  const theme = mergeDeckTheme({
    preset: 'Midnight',
    primaryColor: '#ff0000',
    accentColor: 'red), url(https://x.test/a',
  })
  expect(theme).toMatchObject({ surface: 'dark', backgroundColor: '#0B1020', variant: 'deluxe' })
  // The accent is the fallback `#06B6D4` and not the `#22D3EE` of Midnight: the merge keeps the
  // written text, and only the palette finds that it is no colour.
  expect(deckPalette(theme)).toEqual({ primary: '#ff0000', secondary: '#A78BFA', accent: '#06B6D4', text: '#E5E7EB' })
  const own = { preset: '__proto__', primaryColor: '#fff' }
  // `toBe`, since a theme without a known template has to come back as the same object, not as a
  // copy.
  expect(mergeDeckTheme(own)).toBe(own)
  expect(deckPalette(own)).toEqual({ primary: '#4F46E5', secondary: '#7C3AED', accent: '#06B6D4', text: '#0F172A' })
  // An unknown name and a name in capitals both have to end at the classic template.
  expect(templateTheme('nobody')).toEqual(templateTheme('CLASSIC'))
})

// `#FFF` and the `url(…)` are not six digits, so the default background stays. The third and
// fourth rows have a background that contradicts the written surface: the surface wins, and its
// own background is used.
test.for([
  [{ backgroundColor: '#FFF' }, 'light', '0 0% 100%'],
  [{ backgroundColor: ' 0b1020 ' }, 'dark', '226 49% 8%'],
  [{ backgroundColor: '#0b1020', surface: 'light' }, 'light', '0 0% 100%'],
  [{ backgroundColor: '#ffeedd', surface: 'dark' }, 'dark', '226 49% 8%'],
  [{ backgroundColor: '#ffeedd' }, 'light', '30 100% 93%'],
  [{ backgroundColor: 'url(https://x.test)' }, 'light', '0 0% 100%'],
] as const)('%j gives a %s surface', ([theme, colorScheme, background]) => {
  expect(slideSurfaceStyle(theme)).toMatchObject({ colorScheme, '--background': background, '--card': background })
})

test.for([
  [{ preset: '16:10', width: 3, height: 3 }, '16:10', 864],
  [{ preset: '4:3' }, '4:3', 720],
  [{ preset: 'toString', width: 13.333, height: 7.5 }, 'custom', 960],
  [{ width: 60, height: 10 }, '16:9', 960],
  ['4:3', '16:9', 960],
] as const)('the size %j is %s', ([size, preset, width]) => {
  expect(resolveSlideSize(size).preset).toBe(preset)
  expect(slideStageSize(size)).toEqual({ width, height: 540 })
})

// The second column is the layout as named or guessed, the third what is really drawn. They part
// where the content is missing: `image` without any picture is drawn as bullets, and so is a name
// that nobody knows. A blank `imagePrompt` counts as no picture.
test.for<[Slide, string, string]>([
  [{ layout: 'Title_Slide' }, 'title', 'title'],
  [{ layout: 'thank  you' }, 'closing', 'closing'],
  [{ layout: '', type: 'cover' }, 'title', 'title'],
  [{ layout: 'image' }, 'image', 'bullets'],
  [{ layout: 'image', extra: { image_prompt: ' a quay ' } }, 'image', 'image-full'],
  [{ layout: 'image-right', image_url: 'a.png' }, 'image-right', 'image-beside'],
  [{ layout: 'default', quote: 'So', extra: { stats: [] } }, 'quote', 'quote'],
  [{ extra: { stats: [] } }, 'stat', 'stats'],
  [{ imageUrl: 'a.png' }, 'image-split', 'image-beside'],
  [{ layout: 'constructor' }, 'constructor', 'bullets'],
  [{ extra: { imagePrompt: ' ', image_prompt: 'a quay' } }, 'bullets', 'bullets'],
])('%j has the layout %s, and is drawn as %s', ([slide, layout, drawing]) => {
  expect([slideLayoutOf(slide), slideDrawingOf(slide)]).toEqual([layout, drawing])
})

// Left the slide as a model may write it, right what has to be found in it. Where `content` goes
// depends on its form: a single line becomes the description, a list becomes bullets, and on a
// quote slide it stays where it is. In the last row `mood` is kept as further words, but `id` is
// not.
test.for<[Slide, Slide]>([
  [
    { heading: 'A', content: 'One line.' },
    { title: 'A', description: 'One line.' },
  ],
  [{ content: '- One\n- Two' }, { bullets: ['One', 'Two'] }],
  [{ content: [{ title: 'One', text: 'first' }, 2] }, { bullets: ['**One** – first', '2'] }],
  [{ layout: 'quote', content: 'So it goes.' }, { content: 'So it goes.' }],
  [
    { left: { heading: 'Now', points: ['Paper'] }, right: ['Screens'] },
    { extra: { columns: [{ title: 'Now', bullets: ['Paper'] }, { bullets: ['Screens'] }] } },
  ],
  [{ stats: [{ number: 40, unit: '%', text: 'more' }] }, { extra: { stats: [{ value: '40 %', label: 'more' }] } }],
  [
    { table: { columns: [{ key: 'n', label: 'Name' }], rows: [{ n: 'Ann' }] } },
    { extra: { table: [['Name'], ['Ann']] } },
  ],
  [{ table: { headers: ['Q'], rows: [['1.204'], { Q: 2 }] } }, { extra: { table: [['Q'], ['1.204'], ['2']] } }],
  [
    { content: { points: ['One'] }, mood: 'calm', id: 4 },
    { bullets: ['One'], extra: { more: 'Mood: calm' } },
  ],
])('the slide %j holds %j', ([written, slide]) => {
  expect(readDeck([written])?.slides[0]).toMatchObject(slide)
})

// `{}` shows no text and is dropped before the list is halved. Five of the six entries are left,
// and the first column gets the larger half, 3 of 5.
test('five bullets stand in columns of three and two, and numbers show as text', () => {
  const columns = columnsOf({ bullets: ['a', 2, 'c', {}, 'd', 'e'] })
  expect(columns.map(({ bullets }) => bullets)).toEqual([
    ['a', '2', 'c'],
    ['d', 'e'],
  ])
})

// Width and height of the box, then the width of the stage that fits it. On the phone that is 280
// / 405 × 540 ≈ 373, so the stage takes the shape of its box. The wide canvas would give 1350 and
// stays at the full 960.
test.for([
  ['on a phone', 280, 405, 373],
  ['in an answer', 735, 413, 960],
  ['in a wide canvas', 1000, 400, 960],
  ['in the strip', 112, 63, 960],
] as const)('%s a stage is as wide as its texts can be read', ([, width, height, stageWidth]) => {
  expect(readableStage({ width: 960, height: 540 }, { width, height })).toEqual({ width: stageWidth, height: 540 })
})

/*
 * A deck of nine slides as a JSON value, drawn by the `presentation` canvas. The slides go through
 * different layouts, and what only one layout needs sits in `extra`, apart from the shared fields
 * such as `title` and `bullets`.
 */
import type { ArtifactSample } from '../sample'

/**
 * Two slides name no `layout`: the one with plain bullets and the one with a quote, which has no
 * `title` either. The last slide has only a subtitle. The figures come as a number, `62`, as
 * digits in a string, `'14'`, and with a unit, `'3 h'`, so a reader of `value` can't expect one
 * type.
 */
const DECK = {
  __kind: 'presentation_deck',
  title: 'A quieter harbour',
  theme: { preset: 'ocean' },
  slides: [
    {
      layout: 'title',
      title: 'A quieter harbour',
      subtitle: 'What we change before the summer',
      extra: { eyebrow: 'Plan 2027' },
    },
    {
      title: 'What we heard',
      description: 'From forty people who live on the quay',
      bullets: ['Engines run **all night**', 'Nobody knows who may moor where', 'The crane begins at five'],
    },
    {
      layout: 'metrics',
      title: 'A night in June',
      extra: {
        stats: [
          { value: 62, label: 'decibels at midnight' },
          { value: '14', label: 'ships with their engines on' },
          { value: '3 h', label: 'of silence' },
        ],
      },
    },
    {
      layout: 'two_column',
      title: 'Who does what',
      extra: {
        columns: [
          { title: 'The harbour', bullets: ['Lays power to the quay', 'Marks the berths'] },
          { title: 'The ships', bullets: ['Switch off by ten', 'Book a berth ahead'] },
        ],
      },
    },
    {
      layout: 'image-right',
      title: 'Power from the quay',
      description: 'A plug for each berth',
      bullets: ['Twelve by April', 'All by June'],
      extra: { imagePrompt: 'a quay at dusk' },
    },
    { layout: 'image-full', title: 'It could look like this', extra: { imagePrompt: 'a quay at dusk' } },
    { layout: 'section', title: 'What it costs', description: 'And who pays' },
    {
      quote: 'I have not slept with an open window since the new ferry came.',
      author: 'A neighbour',
    },
    { layout: 'thanks', subtitle: 'Questions to harbour@northwind.example' },
  ],
}

/**
 * The block type is only `code`, so `canvasType` is what names the presentation.
 */
const slides: ArtifactSample = {
  title: 'Slides',
  canvasType: 'presentation',
  type: 'code',
  language: 'json',
  content: JSON.stringify(DECK, null, 2),
}

export default slides

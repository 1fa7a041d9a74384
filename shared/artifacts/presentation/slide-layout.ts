import { ownValue } from '@quendal/kit/own-value'
import { extraOf, hasImage, type Slide, slideText } from './deck-data'

// biome-ignore format: a table reads better in rows
const OTHER_NAMES = {
  intro: 'title', cover: 'title', hero: 'title', 'title-slide': 'title',
  outro: 'closing', 'thank-you': 'closing', thanks: 'closing', end: 'closing',
}

function layoutByContent(slide: Slide): string {
  if (slideText(slide, 'quote')) return 'quote'
  if (Array.isArray(extraOf(slide, 'stats'))) return 'stat'
  if (Array.isArray(extraOf(slide, 'columns'))) return 'two-column'
  return hasImage(slide) ? 'image-split' : 'bullets'
}

export function slideLayoutOf(slide: Slide): string {
  const written = slideText(slide, 'layout', 'type')
    .toLowerCase()
    .replace(/[\s_]+/g, '-')
  if (['', 'content', 'default'].includes(written)) return layoutByContent(slide)
  return ownValue(OTHER_NAMES, written) ?? written
}

export type SlideDrawing =
  'title' | 'section' | 'quote' | 'stats' | 'columns' | 'image-beside' | 'image-full' | 'closing' | 'bullets'

// biome-ignore format: a table reads better in rows
const DRAWINGS: Readonly<Record<string, SlideDrawing>> = {
  'image-full': 'image-full', image: 'image-full',
  title: 'title', section: 'section', quote: 'quote',
  stat: 'stats', metrics: 'stats',
  'two-column': 'columns', split: 'columns', columns: 'columns',
  'image-split': 'image-beside', 'image-left': 'image-beside', 'image-right': 'image-beside',
  closing: 'closing',
}

/** How the slide is drawn. One that is laid out around an image, but has none, shows its bullets. */
export function slideDrawingOf(slide: Slide): SlideDrawing {
  const drawing = ownValue(DRAWINGS, slideLayoutOf(slide)) ?? 'bullets'
  return drawing.startsWith('image') && !hasImage(slide) ? 'bullets' : drawing
}

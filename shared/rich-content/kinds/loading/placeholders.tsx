/*
 * Pairs each loading slug with a ready component: a skeleton inside the frame, with a default
 * icon, a tone and a range of rows. `placeholder` builds these once as the module loads, and
 * `loadingPlaceholderForSlug` hands them out. `minimal` is the exception, as it uses the inline
 * pill.
 */
import { CircleQuestionMarkGlyph, type Glyph, LayersGlyph, NotebookPenGlyph } from '@quendal/icons/glyphs'
import type { ComponentType } from 'react'
import { KIND_LOADING_ICONS, KindLoadingFrame, KindLoadingPill, type KindLoadingProps } from './frame'
import type { KindLoadingTone } from './look'
import * as skeletons from './skeletons'
import { isKindLoadingSlug, type KindLoadingSlug } from './slugs'

type Placeholder = ComponentType<KindLoadingProps>

/** How many rows a skeleton has, and how many at most. */
type Counts = readonly [usual: number, most: number]

/**
 * Rounds first, then keeps the result between 1 and `most`: with `[4, 8]`, 0 gives 1, 2.4 gives 2
 * and 20 gives 8. Without a number, or with `NaN`, the usual count applies.
 */
function countIn([usual, most]: Counts, count: number | undefined): number {
  if (count === undefined || Number.isNaN(count)) return usual
  return Math.min(Math.max(Math.round(count), 1), most)
}

/**
 * With the default counts of `[1, 1]` the result is 1 whatever is asked for, so `count` has no
 * effect there.
 */
function placeholder(
  defaultIcon: Glyph,
  tone: KindLoadingTone,
  Skeleton: ComponentType<skeletons.SkeletonOfKindProps>,
  counts: Counts = [1, 1],
): Placeholder {
  // `count` is taken out so that it reaches the skeleton within its limits and isn't passed to the
  // frame. A tone from the caller wins over the default.
  return ({ count, ...props }) => (
    <KindLoadingFrame {...props} tone={props.tone ?? tone} defaultIcon={defaultIcon}>
      <Skeleton count={countIn(counts, count)} />
    </KindLoadingFrame>
  )
}

const icons = KIND_LOADING_ICONS

const PLACEHOLDERS: Readonly<Record<KindLoadingSlug, Placeholder>> = {
  card: placeholder(icons.card, 'violet', skeletons.CardSkeleton),
  list: placeholder(icons.list, 'sky', skeletons.ListSkeleton, [4, 8]),
  table: placeholder(icons.table, 'indigo', skeletons.TableSkeleton, [3, 6]),
  timeline: placeholder(icons.timeline, 'amber', skeletons.TimelineSkeleton, [4, 6]),
  chart: placeholder(icons.chart, 'emerald', skeletons.ChartSkeleton),
  deck: placeholder(icons.deck, 'fuchsia', skeletons.DeckSkeleton),
  flashcards: placeholder(LayersGlyph, 'violet', skeletons.FlashcardsSkeleton, [5, 8]),
  quiz: placeholder(CircleQuestionMarkGlyph, 'blue', skeletons.QuizSkeleton, [2, 4]),
  notes: placeholder(NotebookPenGlyph, 'teal', skeletons.NotesSkeleton, [2, 4]),
  form: placeholder(icons.form, 'cyan', skeletons.FormSkeleton, [3, 5]),
  media: placeholder(icons.media, 'pink', skeletons.MediaSkeleton),
  'stat-grid': placeholder(icons.stats, 'lime', skeletons.StatGridSkeleton, [4, 8]),
  document: placeholder(icons.document, 'orange', skeletons.DocumentSkeleton),
  diagram: placeholder(icons.diagram, 'indigo', skeletons.DiagramSkeleton),
  chat: placeholder(icons.chat, 'sky', skeletons.ChatSkeleton),
  gallery: placeholder(icons.gallery, 'pink', skeletons.GallerySkeleton, [6, 9]),
  kanban: placeholder(icons.kanban, 'amber', skeletons.KanbanSkeleton),
  tree: placeholder(icons.tree, 'emerald', skeletons.TreeSkeleton),
  code: placeholder(icons.code, 'cyan', skeletons.CodeSkeleton),
  map: placeholder(icons.map, 'emerald', skeletons.MapSkeleton),
  progress: placeholder(icons.stats, 'blue', skeletons.ProgressSkeleton, [3, 5]),
  minimal: KindLoadingPill,
  generic: placeholder(icons.shapes, 'violet', skeletons.GenericSkeleton),
}

/**
 * The slug is checked before the lookup, so null, unknown names and inherited ones such as
 * `constructor` lead to `generic`. Components come from the table and aren't built here, because
 * React would remount a new component type at each render.
 */
export const loadingPlaceholderForSlug = (slug: string | null | undefined): Placeholder =>
  PLACEHOLDERS[isKindLoadingSlug(slug) ? slug : 'generic']

/*
 * Guesses a loading placeholder from a kind's schema alone, by field names and coarse types. A
 * root decides by its type; otherwise the rules are tried in order against the fields, and a small
 * kind that meets none becomes a card. A null result means that nothing could be told.
 */
import type { KindField, KindSchema } from '@quendal/content-ir/schema'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { KindLoadingSlug } from './slugs'

const MOST_CARD_FIELDS = 12

/**
 * Matches whole words between underscores or at the ends, in upper or lower case: `sales_trend`
 * meets `trend`, but `contexts` doesn't meet `text`.
 */
const named = (words: string) => new RegExp(`(?:^|_)(?:${words})(?:_|$)`, 'i')

const MEDIA = named('image|images|photo|photos|thumbnail|cover_image|video|videos|audio|media')
const GALLERY = named('gallery|images|photos|screenshots|slides_images')
const BODY = named(
  'body|article_body|content|markdown|text|prose|transcript|summary_long|full_text|report|essay|description_long',
)
const CODE = named('code|snippet|source|diff|patch|sql|script')
const SECTIONS = named('sections|chapters|paragraphs|pages')
const CHART = named('series|datapoints|data_points|metrics|chart|trend|timeseries')
const TIMELINE = named('timeline|events|milestones|history|phases|periods')
const PROGRESS = named('steps|stages|progress|checklist|tasks')
const STATS = named('stats|statistics|totals|counts|kpis|summary_stats')

type Sort = 'text' | 'list' | 'other'

function sortOf({ type }: KindField): Sort {
  if (type === 'string') return 'text'
  return type === 'array' || type === 'json[]' ? 'list' : 'other'
}

/** The first rule that a field of the kind meets decides. */
const RULES: readonly (readonly [KindLoadingSlug, (name: string, sort: Sort) => boolean])[] = [
  ['gallery', (name, sort) => sort === 'list' && GALLERY.test(name)],
  ['media', (name, sort) => sort !== 'list' && MEDIA.test(name)],
  ['document', (name, sort) => (sort === 'text' && BODY.test(name)) || (sort === 'list' && SECTIONS.test(name))],
  ['code', (name, sort) => sort === 'text' && CODE.test(name)],
  ['timeline', (name, sort) => sort === 'list' && TIMELINE.test(name)],
  ['chart', (name, sort) => sort === 'list' && CHART.test(name)],
  ['progress', (name, sort) => sort === 'list' && PROGRESS.test(name)],
  ['stat-grid', (name, sort) => sort === 'list' && STATS.test(name)],
  ['list', (_, sort) => sort === 'list'],
]

const SLUG_OF_ROOT: Readonly<Record<Sort, KindLoadingSlug | null>> = { text: 'document', list: 'list', other: null }

/** What a value of the kind will look like, as far as its fields tell. */
export function derivedLoadingSlug(schema: KindSchema | null | undefined): KindLoadingSlug | null {
  if (!schema) return null
  if (schema.root) return SLUG_OF_ROOT[sortOf(schema.root)]
  // The kind's own key is dropped first, so it neither meets a rule nor counts towards the limits
  // of a card.
  const fields = Object.entries(schema.fields).filter(([name]) => name !== KIND_KEY)
  // Rules are the outer loop, so their order beats the order of the fields: a text `sql` beside a
  // list `events` gives `code`, because that rule stands before `timeline`.
  const rule = RULES.find(([, holds]) => fields.some(([name, field]) => holds(name, sortOf(field))))
  if (rule) return rule[0]
  return fields.length >= 2 && fields.length <= MOST_CARD_FIELDS ? 'card' : null
}

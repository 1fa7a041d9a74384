/** A column, or a place inside its JSON: `settings->look->>color`. */
export interface Field {
  readonly column: string
  /**
   * The steps in the order they are taken. A negative index such as `-1` is kept as text, like a
   * name.
   */
  readonly path: readonly { readonly arrow: '->' | '->>'; readonly key: string }[]
}

export interface Embed {
  readonly kind: 'embed'
  /**
   * The alias, or else the relation's name. Paths in other parameters use it: after
   * `at:shelves(…)` a filter says `at.name`.
   */
  readonly key: string
  readonly relation: string
  readonly hint: string | undefined
  /** Leaves out the outer rows for which it finds nothing. */
  readonly inner: boolean
  readonly query: Query
}

export type Selected =
  | { readonly kind: 'all' }
  | { readonly kind: 'field'; readonly key: string; readonly field: Field; readonly cast: string | undefined }
  | Embed

/**
 * The keys are the words a request may use, the values their SQL. The parser and `looksLikeFilter`
 * both look here, so a new entry is known to both at once.
 */
export const COMPARISONS = {
  eq: '=',
  neq: '<>',
  gt: '>',
  gte: '>=',
  lt: '<',
  lte: '<=',
  isdistinct: 'is distinct from',
  cs: '@>',
  cd: '<@',
  ov: '&&',
  sl: '<<',
  sr: '>>',
  nxr: '&<',
  nxl: '&>',
  adj: '-|-',
} as const

export const PATTERNS = { like: 'like', ilike: 'ilike', match: '~', imatch: '~*' } as const

export const TEXT_SEARCHES = {
  fts: 'to_tsquery',
  plfts: 'plainto_tsquery',
  phfts: 'phraseto_tsquery',
  wfts: 'websearch_to_tsquery',
} as const

/**
 * The parser puts the value in lower case before it looks here, so a key must be in lower case
 * too.
 */
export const TRUTHS = { null: 'null', not_null: 'not null', true: 'true', false: 'false', unknown: 'unknown' } as const

type Quantifier = 'any' | 'all'

export type Test =
  | {
      readonly kind: 'compare'
      readonly operator: keyof typeof COMPARISONS
      readonly quantifier?: Quantifier
      readonly value: string
    }
  | {
      readonly kind: 'pattern'
      readonly operator: keyof typeof PATTERNS
      readonly quantifier?: Quantifier
      readonly value: string
    }
  | {
      readonly kind: 'search'
      readonly operator: keyof typeof TEXT_SEARCHES
      readonly language?: string
      readonly value: string
    }
  | { readonly kind: 'is'; readonly value: keyof typeof TRUTHS }
  | { readonly kind: 'in'; readonly values: readonly string[] }

/**
 * `not.or(a.eq.1,b.eq.2)` stays one negated `or` with two plain tests.
 */
export type Filter =
  | { readonly kind: 'test'; readonly negated: boolean; readonly field: Field; readonly test: Test }
  | { readonly kind: 'and' | 'or'; readonly negated: boolean; readonly filters: readonly Filter[] }

export interface Ordering {
  readonly field: Field
  /** The to-one embed whose column it is: `order=organization(name)`. */
  readonly embed: string | undefined
  readonly descending: boolean
  readonly nulls: 'first' | 'last' | undefined
}

/** What is asked of one relation. An embed holds a query of its own. */
export interface Query {
  readonly select: readonly Selected[]
  /**
   * Filled after the query is made, by parameters that add to each other. The entries must all
   * hold.
   */
  readonly filters: Filter[]
  order: readonly Ordering[]
  limit?: number
  offset?: number
}

/**
 * Makes new lists at each call, since a shared one would mix the filters of different embeds.
 */
export const queryOf = (select: readonly Selected[]): Query => ({ select, filters: [], order: [] })

/**
 * Where two embeds have the same key, the first is found.
 */
export const embedIn = ({ select }: Query, key: string) =>
  select.find((item): item is Embed => item.kind === 'embed' && item.key === key)

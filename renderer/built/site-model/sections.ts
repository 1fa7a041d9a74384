/*
 * Reads sections and their placed items from data of unknown shape, and works out where they
 * belong. An entry without an id, or a section without a usable path, is dropped while the rest of
 * its list is kept. The other functions work on the result: they find layers, sections and item
 * paths, and set the order.
 */
import { listOf, recordOf, textOr } from '@quendal/data/stored-values'
import { caselessCollator } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { cleanSitePath } from './site-path'
import { addressPart, textOrNull } from './texts'

export const LAYERS = ['home', 'portal', 'workspace', 'studio', 'account'] as const

export type Layer = (typeof LAYERS)[number]

export const LAYER_ROOTS: Readonly<Record<Layer, string>> = {
  home: '/',
  portal: '/portal',
  workspace: '/workspace',
  studio: '/studio',
  account: '/account',
}

/**
 * Several keys share the home layer. A key that is not here leaves the choice to the path in
 * layerOfPath.
 */
const LAYER_OF_KEY: Readonly<Record<string, Layer>> = {
  marketing: 'home',
  public: 'home',
  identified: 'home',
  auth: 'home',
  portal: 'portal',
  workspace: 'workspace',
  studio: 'studio',
  account: 'account',
}

/** An item that a company has placed in a section. */
export interface Placement {
  readonly id: string
  readonly title: string
  readonly item_kind: string
  readonly item_id: string | null
  readonly sort_order: number | null
  /** False when this viewer may not open it. */
  readonly can_open: boolean
  /** Where it opens, when the platform says so. */
  readonly path: string | null
}

/** A section of a company's site, as this viewer gets it. */
export interface Section {
  readonly id: string
  readonly path: string
  readonly label: string
  /** The section's own key of its layer. */
  readonly layer: string | null
  readonly audience: string | null
  readonly sort_order: number | null
  /** False keeps it out of the site's menus. */
  readonly listed: boolean
  readonly can_open: boolean
  readonly placements: readonly Placement[]
}

const numberOrNull = (value: unknown) => (isFiniteNumber(value) ? value : null)

/**
 * Needs a non-empty id. can_open is false only when the answer says false, so a missing flag means
 * open.
 */
export function readPlacement(value: unknown): Placement | null {
  const { id, title, item_kind, item_id, sort_order, can_open, path } = recordOf(value)
  if (typeof id !== 'string' || !id) return null
  return {
    id,
    title: textOrNull(title) ?? 'Untitled',
    item_kind: textOr(item_kind, ''),
    item_id: textOr(item_id, null),
    sort_order: numberOrNull(sort_order),
    can_open: can_open !== false,
    path: cleanSitePath(path),
  }
}

export function readSection(value: unknown): Section | null {
  const { id, label, layer, audience, sort_order, listed, can_open, placements, ...answer } = recordOf(value)
  const path = cleanSitePath(answer.path)
  if (typeof id !== 'string' || !id || !path) return null
  return {
    id,
    path,
    label: textOrNull(label) ?? 'Untitled',
    layer: textOr(layer, null),
    audience: textOr(audience, null),
    sort_order: numberOrNull(sort_order),
    listed: listed !== false,
    can_open: can_open !== false,
    placements: listOf(placements).flatMap((placement) => readPlacement(placement) ?? []),
  }
}

export const parseSectionList = (answer: unknown): Section[] =>
  listOf(answer).flatMap((section) => readSection(section) ?? [])

/** The layer that the key names, else the one under whose root the path lies. */
export function layerOfPath(path: string, key?: string | null): Layer {
  // The added slash keeps /portals out of the portal layer. For home it would make two slashes, so
  // home is left out of the search and is the fallback.
  const isUnder = (layer: Layer) => path === LAYER_ROOTS[layer] || path.startsWith(`${LAYER_ROOTS[layer]}/`)
  // The key wins: /portal/news with the key marketing is home, and with no key it is portal.
  return ownValue(LAYER_OF_KEY, key) ?? LAYERS.find((layer) => layer !== 'home' && isUnder(layer)) ?? 'home'
}

/**
 * Matches the whole path, not a prefix; the first of two sections with one path wins.
 */
export const sectionAt = (sections: readonly Section[], path: string | null): Section | undefined =>
  sections.find((section) => section.path === path)

/**
 * The home path is dropped before joining, or its items would start with two slashes.
 */
export const placementPath = (section: Section, placement: Placement): string =>
  placement.path ?? `${section.path === '/' ? '' : section.path}/${addressPart(placement.id)}`

interface Ordered {
  readonly path: string
  readonly sort_order?: number | null
}

/**
 * A difference of 0 falls through to the path. Orders 2, null and -1 come out as -1, null, 2.
 */
export const bySortOrder = (one: Ordered, other: Ordered): number =>
  (one.sort_order ?? 0) - (other.sort_order ?? 0) || caselessCollator.compare(one.path, other.path)

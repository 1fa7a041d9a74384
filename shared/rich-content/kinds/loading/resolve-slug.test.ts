/*
 * Checks how a loading slug is found for a kind, first from its schema alone and then through the
 * registry of a registered host. The later cases cover the sources in turn: a declared
 * placeholder, then the fields, and failing those a null slug whose origin tells a pending kind
 * from an unknown one. The host is made fresh before each test, since a registration would
 * otherwise carry over to the next.
 */
import { PackageKindRegistry } from '@quendal/content-ir/registry'
import type { KindField, KindSchema } from '@quendal/content-ir/schema'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { derivedLoadingSlug } from './derived-slug'
import { resolveLoadingSlugForKind } from './resolve-slug'

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

const TEXT: KindField = { type: 'string' }
const LIST: KindField = { type: 'json[]' }
/**
 * Leaves `root` out altogether when none is given, so that the fields decide.
 */
const schemaOf = (fields: Record<string, KindField>, root?: KindField): KindSchema => ({
  kind: 'sample',
  fields,
  ...(root && { root }),
})
/**
 * Gives names that meet no rule, so just the number of fields counts.
 */
const texts = (count: number) => Object.fromEntries(Array.from({ length: count }, (_, at) => [`part_${at}`, TEXT]))

// Many rows sit at a border between rules. `images` is a gallery as a list but media as text, and
// a text `summary_long` beats a list of `events`. `encoded` and `contexts` contain `code` and
// `text`, but not as whole words. `__kind` isn't counted, which leaves one field and so null.
test.each([
  [{ images: LIST }, 'gallery'],
  [{ images: TEXT }, 'media'],
  [{ events: LIST, summary_long: TEXT }, 'document'],
  [{ Chapters: LIST }, 'document'],
  [{ sql: TEXT, events: LIST }, 'code'],
  [{ project_history: LIST, series: LIST }, 'timeline'],
  [{ sales_trend: LIST }, 'chart'],
  [{ steps: LIST }, 'progress'],
  [{ kpis: LIST }, 'stat-grid'],
  [{ guests: LIST, name: TEXT }, 'list'],
  [{ encoded: TEXT, contexts: TEXT }, 'card'],
  [{ __kind: TEXT, title: TEXT }, null],
  [texts(3), 'card'],
  [texts(12), 'card'],
  [texts(13), null],
  [{}, null],
])('a kind with the fields %j looks like: %s', (fields, slug) => {
  expect(derivedLoadingSlug(schemaOf(fields as Record<string, KindField>))).toBe(slug)
})

test('a kind without named fields looks like its root', () => {
  expect([TEXT, LIST, { type: 'number' } as const].map((root) => derivedLoadingSlug(schemaOf({}, root)))).toEqual([
    'document',
    'list',
    null,
  ])
})

test('a declared placeholder wins; one that does not exist is reported once, and the fields decide', () => {
  const { error } = heardConsole()
  const captureError = vi.fn()
  const registry = new PackageKindRegistry()
  const schema = schemaOf({ guests: LIST })
  // The spaces around ` chart ` must not keep it from being accepted. `constructor` is a name that
  // plain objects inherit, and it must not pass for a slug.
  registry.applyDefinitions([
    { kind: 'guest_chart', schema, loadingComponent: ' chart ' },
    { kind: 'guest_wheel', schema, loadingComponent: 'wheel' },
    { kind: 'wheel', loadingComponent: 'constructor' },
  ])
  registerKindHost({ kindRegistry: registry, captureError })

  expect(resolveLoadingSlugForKind('guest_chart')).toEqual({ slug: 'chart', origin: 'declared' })
  const derived = { slug: 'list', origin: 'derived', invalidDeclared: 'wheel' }
  // Resolved twice, while the console is expected to hold one message: the answer stays the same,
  // but the report must not repeat.
  expect([resolveLoadingSlugForKind('guest_wheel'), resolveLoadingSlugForKind('guest_wheel')]).toEqual([
    derived,
    derived,
  ])
  // Compared before `wheel` is resolved, so the list holds the report for `guest_wheel` alone.
  expect(error).toEqual([expect.stringContaining('kind "guest_wheel" declares loading_component "wheel"')])
  expect(resolveLoadingSlugForKind('wheel')).toEqual({ slug: null, origin: 'generic', invalidDeclared: 'constructor' })
})

test('what the tables emit for a kind decides where its own schema is missing', () => {
  const registry = new PackageKindRegistry()
  // Only an emitted schema is set, with no definition for the kind. Its two text fields meet no
  // rule and lie within the limits of 2 to 12, hence `card`.
  registry.setEmittedJsonSchema('trip', {
    type: 'object',
    properties: { name: { type: 'string' }, day: { type: 'string' } },
  })
  registerKindHost({ kindRegistry: registry })
  expect(resolveLoadingSlugForKind('trip')).toEqual({ slug: 'card', origin: 'derived' })
})

test('a kind that is still being read is pending; no kind, and no host, know nothing', () => {
  heardConsole()
  expect([resolveLoadingSlugForKind(null), resolveLoadingSlugForKind('trip')]).toEqual([
    { slug: null, origin: 'generic' },
    { slug: null, origin: 'generic' },
  ])
  const registry = new PackageKindRegistry()
  // The state is forced, as no read is running in this test.
  vi.spyOn(registry, 'schemaState').mockReturnValue('pending')
  registerKindHost({ kindRegistry: registry })
  expect(resolveLoadingSlugForKind('trip')).toEqual({ slug: null, origin: 'pending' })
})

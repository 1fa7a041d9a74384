/*
 * Pins how names lead to artifact types, run against the real list of types. Names are first
 * checked for uniqueness, since the lookups rest on it; then block names and kinds are resolved
 * and compared by `canvasType`, and last come the defaults that a definition gets when its record
 * leaves them out.
 */
import { expect, test } from 'vitest'
import { ARTIFACT_TYPE_DEFS, artifactDefForKind, artifactKinds, getArtifactDef, resolveArtifactDef } from './'

const TABLE_KIND = 'table:5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

// The lookup maps keep the last entry of a repeated name, so a clash would silently hide the
// earlier type.
test('no name leads to two types', () => {
  for (const namesOf of [
    ({ canvasType }: (typeof ARTIFACT_TYPE_DEFS)[number]) => [canvasType],
    ({ aliases }: (typeof ARTIFACT_TYPE_DEFS)[number]) => aliases,
    ({ standaloneAliases }: (typeof ARTIFACT_TYPE_DEFS)[number]) => standaloneAliases,
    ({ kinds = [] }: (typeof ARTIFACT_TYPE_DEFS)[number]) => kinds,
  ]) {
    const names = ARTIFACT_TYPE_DEFS.flatMap<string>(namesOf)
    expect(names.toSorted()).toEqual([...new Set(names)].sort())
  }
  expect(ARTIFACT_TYPE_DEFS.length).toBe(33)
})

// `constructor` falls back to `html` because a Map doesn't find inherited names. `progress` gives
// nothing, as its record replaces the default block name with `progress_tracker`.
test.for<[Parameters<typeof resolveArtifactDef>, string | undefined]>([
  [['artifact'], 'html'],
  [['artifact', ''], 'html'],
  [['artifact', 'constructor'], 'html'],
  [['artifact', 'jsx'], 'react'],
  [['artifact', 'md', true], 'markdown'],
  [['artifact', 'md'], 'html'],
  [['progress'], undefined],
  [['progress_tracker'], 'progress'],
  [['comparison_table', 'quiz'], 'comparison'],
])('the block %j is %s', ([names, canvasType]) => {
  expect(resolveArtifactDef(...names)?.canvasType).toBe(canvasType)
})

// A type's own name counts as a kind only if its record lists kinds: `quiz` does, `html` doesn't.
test.for([
  [TABLE_KIND, 'kind_value'],
  ['table:5', undefined],
  ['quiz_set', 'quiz'],
  ['quiz', 'quiz'],
  ['map', 'map'],
  ['html', undefined],
  ['study_plan', undefined],
])('values of %s are drawn by %s', ([kind = '', canvasType]) => {
  expect(artifactDefForKind(kind)?.canvasType).toBe(canvasType)
})

test('a type says only what sets it apart', () => {
  expect([getArtifactDef('flashcards'), getArtifactDef('kind_value'), getArtifactDef('map')]).toMatchObject([
    {
      ...{
        aliases: ['flashcards'],
        standaloneAliases: ['flashcards'],
        kinds: ['flashcard_set', 'flashcards'],
        materializable: true,
      },
      ...{ persistenceStrategy: 'custom', adapter: 'flashcards' },
      presentation: { title_fallback: 'none', full_screen: true, menu_rows: [] },
    },
    { aliases: ['kind_value'], standaloneAliases: [], materializable: false },
    { presentation: { full_screen: false } },
  ])
  // The legacy block type is the first standalone alias, so here it differs from the canvas type.
  expect(artifactKinds.find(({ kind }) => kind === 'comparison_set')).toMatchObject({
    ...{ legacyBlockType: 'comparison_table', artifact: { canvasType: 'comparison' }, loadingComponent: 'table' },
  })
})

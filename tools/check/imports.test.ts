import { expect, test } from 'vitest'
import { clashingNames, refusalOf, unplacedFamilies } from './imports'

test.for([
  ['shared/kit/notices/notify/toast.ts', 'shared/settings/index.ts', 'allowed'],
  ['shared/kit/notices/notify/toast.ts', 'shared/auth/session', 'refused'],
  ['shared/kit/notices/notify/toast.test.ts', 'shared/auth/session', 'allowed'],
  ['shared/rich-content/prose/text.tsx', 'shared/code-runtime/site', 'refused'],
  ['shared/data-table/rules/sums/add-up.ts', 'shared/data-table/host/copy-ways', 'refused'],
  ['shared/data-table/host/copy-ways.ts', 'shared/data-table/rules/sums', 'allowed'],
  ['shared/design-system/base/press/answer.tsx', 'shared/design-system/overlays/dialog', 'refused'],
  ['shared/design-system/overlays/dialog/root.tsx', 'shared/design-system/base/press', 'allowed'],
  ['renderer/built/page.tsx', 'shared/design-system/index.ts', 'refused'],
  ['shared/design-system/overlays/dialog/root.test.tsx', 'shared/design-system', 'refused'],
  ['shared/code-runtime/scope/modules.ts', 'shared/design-system/index.ts', 'allowed'],
  ['shared/data/index.ts', 'bridges/contract', 'refused'],
  ['renderer/strip/main.tsx', 'main/strip', 'refused'],
  ['main/strip/index.ts', 'renderer/strip', 'refused'],
  ['main/strip/index.ts', 'window-layer/real', 'refused'],
  ['main/strip/index.ts', 'window-layer/port', 'allowed'],
  ['main/index.ts', 'window-layer/real', 'allowed'],
  ['main/strip/index.ts', 'local-platform/start.ts', 'refused'],
] as const)('%s may import %s: %s', ([from, to, outcome]) => {
  expect(refusalOf({ from, to, isLazy: false }) === undefined ? 'allowed' : 'refused').toBe(outcome)
})

test('a later package is loaded lazily, from one file', () => {
  const outcomes = ['late-parts.ts', 'prose.tsx'].flatMap((file) =>
    [true, false].map((isLazy) => {
      const refusal = refusalOf({ from: `shared/rich-content/${file}`, to: 'shared/code-runtime/site', isLazy })
      return { file, isLazy, isRefused: refusal !== undefined }
    }),
  )
  expect(outcomes.filter(({ isRefused }) => !isRefused)).toEqual([
    { file: 'late-parts.ts', isLazy: true, isRefused: false },
  ])
})

test('every folder of an ordered package has its place, and every place its folder', () => {
  const files = ['index.ts', 'rules/sums.ts', 'new/part.tsx', 'testing/rows.ts'].map(
    (file) => `shared/data-table/${file}`,
  )
  expect(unplacedFamilies('data-table', ['rules', 'gone'], [...files, 'shared/kit/notices/notify/toast.ts'])).toEqual([
    'shared/data-table/new has no place among the families in shared/packages.ts.',
    "shared/packages.ts names a family that isn't there: shared/data-table/gone",
  ])
})

test('a short path leads to one place', () => {
  expect(
    clashingNames({ content: ['card', 'tile.tsx', 'forms'], forms: ['card.tsx', 'tile.test.tsx', 'tile.css'] }),
  ).toEqual(['One name, two places: forms, content/forms', 'One name, two places: content/card, forms/card'])
})

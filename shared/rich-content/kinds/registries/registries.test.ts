/*
 * Checks what the two registry proxies answer before a host has registered, and that the same
 * imports reach its registry afterwards.
 */
import { PackageKindRegistry } from '@quendal/content-ir/registry'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { componentRegistry, kindRegistry } from './'

beforeEach(freshHost)
afterEach(() => void vi.restoreAllMocks())

test('without a host no kind is known, which is said once; a registry that comes later is used', async () => {
  const { warn } = heardConsole()
  // Awaiting reads `then`, which the proxy answers with undefined before it looks for a host. So
  // the proxy itself comes back, and nothing is warned of yet.
  expect(await kindRegistry).toBe(kindRegistry)
  expect(warn).toEqual([])
  expect([
    kindRegistry.isKnownKind('chart'),
    kindRegistry.listDefinitions(),
    componentRegistry.resolve('chart', 'web', 'output'),
    componentRegistry.wasRefused('chart'),
    componentRegistry.debugSnapshot(),
  ]).toEqual([false, [], null, false, { host: 'bare' }])
  // Five calls were made, two on one registry and three on the other, yet each registry warned
  // once.
  expect(warn).toEqual([expect.stringContaining('"kindRegistry"'), expect.stringContaining('"componentRegistry"')])

  const registry = new PackageKindRegistry()
  registry.upsertDefinition({ kind: 'chart' })
  registerKindHost({ kindRegistry: registry })
  expect(kindRegistry.isKnownKind('chart')).toBe(true)
})

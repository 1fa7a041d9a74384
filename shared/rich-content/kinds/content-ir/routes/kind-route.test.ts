/*
 * Checks that the page's routing leaves blocks alone while no host knows their kind, and follows a
 * definition registered later.
 */
import { PackageKindRegistry } from '@quendal/content-ir/registry'
import { heardConsole } from '@quendal/kit/testing/console'
import { registerKindHost } from '@quendal/rich-content/host'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { irEnvelopeFromValue } from '../envelope'
import { applyIrKindRoute } from './kind-route'

beforeEach(freshHost)

test('a block goes to the view of its kind once a host knows it, and never an artifact', () => {
  heardConsole()
  const metadata = { __ir: irEnvelopeFromValue({ __kind: 'task', title: 'a' }, 'task') }
  // A function, so that the same two blocks are routed afresh before and after the host registers.
  const types = () => ['text', 'artifact'].map((type) => applyIrKindRoute({ type, metadata }).type)
  expect(types()).toEqual(['text', 'artifact'])
  const kindRegistry = new PackageKindRegistry()
  kindRegistry.upsertDefinition({ kind: 'task', legacyBlockType: 'task_list' })
  registerKindHost({ kindRegistry })
  // No component is registered, so legacyBlockType decides; 'artifact' is an owned type and
  // returns before routing.
  expect(types()).toEqual(['task_list', 'artifact'])
})

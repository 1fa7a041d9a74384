import { DEMO_PEOPLE, DEMO_TABLES } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test, vi } from 'vitest'
import { hostOnPlatform, savedApplet } from '../testing/on-platform'
import { readKindComponentRow } from './kinds'

const platform = await sharedPlatform()

test('a host tells what a kind is, which tables open, and when its organization works', async () => {
  const stop = vi.fn()
  let save = (_organizationId: string) => {}
  const { host } = await hostOnPlatform(platform, DEMO_PEOPLE.ben, await savedApplet(platform), {
    businessZoneSaves(listener) {
      save = listener
      return stop
    },
  })
  expect(await host.kinds.definition('contact')).toMatchObject({ ok: true, data: { kind: 'contact' } })
  expect(await host.kinds.component('contact', 'web')).toMatchObject({ ok: true })
  expect(await host.kinds.definition('nothing')).toMatchObject({
    error: { code: 'kind_not_found', message: 'No kind named "nothing".' },
  })
  const opens = [DEMO_TABLES.orders, DEMO_TABLES.boats].map(({ id }) => host.tableOpens?.(id))
  expect(await Promise.all(opens)).toEqual([true, false].map((data) => ({ ok: true, data })))
  expect(await host.businessZone?.()).toEqual({ ok: true, data: { zone: 'Europe/Stockholm' } })

  const changed = vi.fn()
  const stopFollowing = host.onBusinessZoneChanged?.(changed)
  const { organizationId } = await host.record()
  const saved = () => {
    save('other')
    save(organizationId)
    return changed
  }
  await expect.poll(saved).toHaveBeenCalledOnce()
  stopFollowing?.()
  expect(stop).toHaveBeenCalledOnce()
})

test('an applet can’t tell by a link for whom else its viewer works', async () => {
  const id = await savedApplet(platform)
  for (const person of [DEMO_PEOPLE.ada, DEMO_PEOPLE.ben]) {
    const { host } = await hostOnPlatform(platform, person, id)
    expect(await host.tableOpens?.(DEMO_TABLES.boats.id)).toEqual({ ok: true, data: false })
  }
})

test('a component comes as the one file that its author wrote', () => {
  const row = { component_source: 'x', config: [], pinned_kind_version: '2', id: 7 }
  expect(readKindComponentRow('contact', row)).toEqual({
    files: { 'contact.tsx': 'x' },
    entry: 'contact.tsx',
    row: {
      id: null,
      componentKey: null,
      source: 'db',
      config: {},
      propsTransform: null,
      pinnedKindVersion: null,
      isActive: true,
      updatedAt: null,
      createdBy: null,
    },
  })
  expect([null, { component_key: 'a' }].map((none) => readKindComponentRow('contact', none))).toEqual([
    undefined,
    undefined,
  ])
})

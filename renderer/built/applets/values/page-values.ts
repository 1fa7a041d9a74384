// What a page hands to the host of its applets, so that they share its values.
import { type PageStorage, pageStorage, storedJson } from '@quendal/kit/page-storage'
import { jsonOf } from '@quendal/kit/unknown-value'
import type { PageValues } from '../host/ports'
import { PAGE_SCOPE, type PageBus, type PageValueStorage } from './page-bus'

const PREFIX = 'orvek.page-values.'

/**
 * Keeps one person's values in this tab. They are chosen rows and search words: whoever signs in next in the same tab
 * must not find them.
 */
export function tabValuesOf(
  userId: string,
  storage: PageStorage | undefined = pageStorage('sessionStorage'),
): PageValueStorage {
  const key = PREFIX + userId
  return {
    load: () => storedJson(storage, key),
    save(values) {
      const json = jsonOf(values)
      if (!storage || json === undefined) return false
      try {
        storage.setItem(key, json)
        return true
      } catch {
        // The storage is full. The values live on as long as the page does.
        return false
      }
    },
  }
}

/**
 * The values of the whole page, by name. The tab may show the applets of another organization next, and whoever writes those
 * must not learn what somebody has chosen in these.
 */
export function pageValuesOf(bus: PageBus, organizationId: () => string | undefined): PageValues {
  const keyOf = (name: string) => `${organizationId()}/${name}`
  return {
    read: (name) => bus.read(PAGE_SCOPE, keyOf(name)),
    publish: (name, value) => bus.publish(PAGE_SCOPE, keyOf(name), value),
    subscribe: (listener) => bus.listen((scope, key) => scope === PAGE_SCOPE && listener(key.slice(keyOf('').length))),
  }
}

import { messageOf } from '@quendal/kit/message-of'

const QUERY_KEY = 'orvekKindDebug'
const STORAGE_KEY = 'orvek:kind-registry-debug'
const FUNCTION_NAME = '__orvekKindRegistryDebug'

/** The page's address switches it on for as long as its tab lives. */
function isKindRegistryDebugOn(): boolean {
  try {
    const asked = new URLSearchParams(location.search).get(QUERY_KEY)
    if (asked !== null && asked !== '0' && asked !== 'false') {
      keepSwitch()
      return true
    }
    return sessionStorage.getItem(STORAGE_KEY) === '1'
  } catch {
    // Outside of a page, or where it may keep nothing.
    return false
  }
}

function keepSwitch(): void {
  try {
    sessionStorage.setItem(STORAGE_KEY, '1')
  } catch {
    // It holds for this address alone then.
  }
}

/** Gives the page's console a function that tells what is known of a kind. */
export function installKindRegistryDebug(registry: { debugSnapshot(kind: string | null): unknown }): void {
  if (!isKindRegistryDebugOn() || FUNCTION_NAME in window) return
  Object.assign(window, {
    [FUNCTION_NAME](kind: string | null = null) {
      try {
        return registry.debugSnapshot(kind)
      } catch (failure) {
        return { error: messageOf(failure) }
      }
    },
  })
}

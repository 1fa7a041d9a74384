import { type PageStorage, pageStorage } from '@quendal/kit/page-storage'
import { type JsonPathBookmark, jsonViewerHost, jsonViewerPage } from './host'

/** Where this browser keeps them. */
export const SAVED_PATHS_KEY = 'orvek:client:json-path-bookmarks'
const OLD_KEY = 'json_path_bookmarks'

const TEXTS = ['id', 'name', 'path', 'description']

/**
 * The saved paths in a list that was stored or pasted, and so may hold anything. Without a name and a path nobody can use
 * one, and of what is a text elsewhere only texts are taken.
 */
export const jsonPathBookmarksIn = (list: readonly unknown[]): JsonPathBookmark[] =>
  list
    .map((entry) =>
      Object.fromEntries(
        Object.entries(entry ?? {}).filter(([field, value]) => !TEXTS.includes(field) || typeof value === 'string'),
      ),
    )
    .filter((entry) => 'name' in entry && 'path' in entry) as unknown as JsonPathBookmark[]

export function loadJsonPathBookmarks(): readonly JsonPathBookmark[] {
  const { bookmarks } = jsonViewerHost()
  if (bookmarks) return bookmarks.load()
  const storage = pageStorage('localStorage')
  const { pageBookmarks, isStorageBehind } = jsonViewerPage()
  if (!storage || isStorageBehind) return pageBookmarks
  try {
    const stored: unknown = JSON.parse(storedText(storage) ?? '[]')
    return Array.isArray(stored) ? jsonPathBookmarksIn(stored) : []
  } catch (error) {
    console.warn('[json-viewer] the saved paths could not be read from this browser', error)
    return pageBookmarks
  }
}

function storedText(storage: PageStorage): string | null {
  const text = storage.getItem(SAVED_PATHS_KEY)
  const old = text === null ? storage.getItem(OLD_KEY) : null
  if (old === null) return text
  try {
    storage.setItem(SAVED_PATHS_KEY, old)
    storage.removeItem(OLD_KEY)
  } catch {
    // The storage is full. The next read tries again to move them.
  }
  return old
}

export function saveJsonPathBookmarks(list: readonly JsonPathBookmark[]): unknown {
  const { bookmarks } = jsonViewerHost()
  if (bookmarks) return bookmarks.save(list)
  const page = jsonViewerPage()
  page.pageBookmarks = list
  try {
    pageStorage('localStorage')?.setItem(SAVED_PATHS_KEY, JSON.stringify(list))
    page.isStorageBehind = false
  } catch (error) {
    page.isStorageBehind = true
    console.warn('[json-viewer] the saved paths could not be kept in this browser', error)
  }
  return undefined
}

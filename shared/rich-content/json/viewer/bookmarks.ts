import { type PageStorage, pageStorage } from '@quendal/kit/page-storage'
import { fieldOf } from '@quendal/kit/unknown-value'
import { type JsonPathBookmark, jsonViewerHost, jsonViewerPage } from './host'

const KEY = 'orvek:client:json-path-bookmarks'
const OLD_KEY = 'json_path_bookmarks'

/** What was stored or pasted may be anything; without a name and a path nobody can use it. */
export const isJsonPathBookmark = (entry: unknown): entry is JsonPathBookmark =>
  typeof fieldOf(entry, 'name') === 'string' && typeof fieldOf(entry, 'path') === 'string'

export function loadJsonPathBookmarks(): readonly JsonPathBookmark[] {
  const { bookmarks } = jsonViewerHost()
  if (bookmarks) return bookmarks.load()
  const storage = pageStorage('localStorage')
  if (!storage) return jsonViewerPage().pageBookmarks
  try {
    const stored: unknown = JSON.parse(storedText(storage) ?? '[]')
    return Array.isArray(stored) ? stored.filter(isJsonPathBookmark) : []
  } catch (error) {
    console.warn('[json-viewer] the saved paths could not be read from this browser', error)
    return jsonViewerPage().pageBookmarks
  }
}

function storedText(storage: PageStorage): string | null {
  const text = storage.getItem(KEY)
  const old = text === null ? storage.getItem(OLD_KEY) : null
  if (old === null) return text
  storage.setItem(KEY, old)
  storage.removeItem(OLD_KEY)
  return old
}

export function saveJsonPathBookmarks(list: readonly JsonPathBookmark[]): unknown {
  const { bookmarks } = jsonViewerHost()
  if (bookmarks) return bookmarks.save(list)
  jsonViewerPage().pageBookmarks = list
  try {
    pageStorage('localStorage')?.setItem(KEY, JSON.stringify(list))
  } catch (error) {
    console.warn('[json-viewer] the saved paths could not be kept in this browser', error)
  }
  return undefined
}

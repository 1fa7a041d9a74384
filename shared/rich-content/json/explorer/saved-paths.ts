import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf } from '@quendal/kit/unknown-value'
import { createRevisionStore } from '@quendal/rich-content/contexts/revisions'
import { useEffect, useMemo } from 'react'
import { jsonPathBookmarksIn, loadJsonPathBookmarks, SAVED_PATHS_KEY, saveJsonPathBookmarks } from '../viewer/bookmarks'
import type { JsonPathBookmark } from '../viewer/host'
import { type PathSegment, parsePathSegments, valueAtSegments } from './paths'

export function makeJsonPathBookmark(path: string, name = '', description = ''): JsonPathBookmark {
  const createdAt = Date.now()
  return {
    id: crypto.randomUUID?.() ?? `bookmark-${createdAt}-${Math.random().toString(36).slice(2, 11)}`,
    path,
    segments: parsePathSegments(path),
    name: name || path,
    description,
    createdAt,
  }
}

export const withBookmarkPath = (bookmark: JsonPathBookmark, path: string): JsonPathBookmark => ({
  ...bookmark,
  path,
  segments: parsePathSegments(path),
})

const isSegment = (entry: unknown): entry is PathSegment =>
  ['key', 'index'].includes(fieldOf(entry, 'type') as string) && typeof fieldOf(entry, 'value') === 'string'

/** Those that the record holds, since older paths hold their keys unescaped; what was pasted may hold none. */
export function segmentsOfBookmark({ segments, path }: JsonPathBookmark): readonly PathSegment[] {
  const isWhole = Array.isArray(segments) && segments.length > 0 && segments.every(isSegment)
  return isWhole ? segments : parsePathSegments(path)
}

export const valueAtBookmark = (value: unknown, bookmark: JsonPathBookmark): unknown =>
  valueAtSegments(value, segmentsOfBookmark(bookmark))

export const exportBookmarks = (list: readonly JsonPathBookmark[]): string => JSON.stringify(list, null, 2)

/** The saved paths that a text holds. Nothing when it is no list, or a list of other things. */
export function importBookmarks(text: string): readonly JsonPathBookmark[] | undefined {
  // Trimming takes off a byte-order mark, too, with which files begin now and then.
  const list = parseJson(text.trim())
  if (list === undefined) console.warn('[json-viewer] Failed to import bookmarks')
  if (!Array.isArray(list)) return undefined
  const bookmarks = jsonPathBookmarksIn(list)
  return bookmarks.length > 0 || list.length === 0 ? bookmarks : undefined
}

const revisions = createRevisionStore()

/** The saved paths as they are stored now. */
export function useSavedPaths(): readonly JsonPathBookmark[] {
  const revision = revisions.useRevision()
  useEffect(() => {
    // Another window has changed them.
    const hear = ({ key }: StorageEvent) => key === SAVED_PATHS_KEY && revisions.bump()
    window.addEventListener('storage', hear)
    return () => window.removeEventListener('storage', hear)
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are read again at each revision.
  return useMemo(loadJsonPathBookmarks, [revision])
}

/** For whoever is about to show them: a host's store doesn't say when somebody else has changed them. */
export const rereadSavedPaths = (): void => revisions.bump()

/** Changes what is stored at that moment, so that what others saved meanwhile stays. */
export function changeSavedPaths(change: (list: readonly JsonPathBookmark[]) => readonly JsonPathBookmark[]): void {
  const answer = saveJsonPathBookmarks(change(loadJsonPathBookmarks()))
  revisions.bump()
  // A host may take a while to store them.
  if (answer instanceof Promise) {
    answer
      .catch((error) => console.error('[json-viewer] the saved paths could not be stored', error))
      .then(revisions.bump)
  }
}

/** A record as it was shown, and where. */
export interface PlacedSavedPath {
  readonly record: JsonPathBookmark
  readonly position: number
}

/**
 * Where the record stands in a list that may have changed since. Pasted records may lack an id, or share one, so that an
 * id alone only counts in the same place.
 */
export function placeOfSavedPath(list: readonly JsonPathBookmark[], { record, position }: PlacedSavedPath): number {
  const isSame = (entry: JsonPathBookmark | undefined) =>
    entry?.id === record.id && entry?.name === record.name && entry.path === record.path
  if (isSame(list[position])) return position
  const index = list.findIndex(isSame)
  return index < 0 && record.id !== undefined && list[position]?.id === record.id ? position : index
}

/** Replaces a saved path by others. Without any, it is deleted. */
export function replaceSavedPath(old: PlacedSavedPath, ...next: readonly JsonPathBookmark[]): void {
  changeSavedPaths((list) => {
    const place = placeOfSavedPath(list, old)
    return place < 0 ? list : list.toSpliced(place, 1, ...next)
  })
}

import { parseJson } from '@quendal/kit/parse-json'
import { fieldOf } from '@quendal/kit/unknown-value'
import { useMemo } from 'react'
import { createRevisionStore } from '../../contexts/revisions'
import { isJsonPathBookmark, loadJsonPathBookmarks, saveJsonPathBookmarks } from '../viewer/bookmarks'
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
  const list = parseJson(text)
  if (!Array.isArray(list)) return undefined
  const bookmarks = list.filter(isJsonPathBookmark)
  return bookmarks.length > 0 || list.length === 0 ? bookmarks : undefined
}

const revisions = createRevisionStore()

/** The saved paths as they are stored now. */
export function useSavedPaths(): readonly JsonPathBookmark[] {
  const revision = revisions.useRevision()
  // biome-ignore lint/correctness/useExhaustiveDependencies: they are read again at each revision.
  return useMemo(loadJsonPathBookmarks, [revision])
}

/** For whoever is about to show them: another window may have changed them. */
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

/** Pasted records may lack an id. */
export const isSameSavedPath = (one: JsonPathBookmark, other: JsonPathBookmark) =>
  one.id === other.id && (one.id !== undefined || (one.name === other.name && one.path === other.path))

/** Puts another record in the place of one, or none. */
export function replaceSavedPath(old: JsonPathBookmark, ...next: readonly JsonPathBookmark[]): void {
  changeSavedPaths((list) => {
    const index = list.findIndex((entry) => isSameSavedPath(entry, old))
    return index < 0 ? list : list.toSpliced(index, 1, ...next)
  })
}

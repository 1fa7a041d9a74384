import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { parseJson } from '@quendal/kit/parse-json'
import { stableJson } from '@quendal/kit/stable-json'
import type { QueryKey } from '@tanstack/react-query'

type Keyed = { readonly key: readonly unknown[] }

export const stableKeyOf = (value: unknown) => stableJson(value ?? {})

export const rowKeys = {
  rowsPrefix: ({ key }: Keyed): QueryKey => [...key, 'rows'],
  rows: ({ key }: Keyed, params?: unknown): QueryKey => [...key, 'rows', stableKeyOf(params)],
  rowPrefix: ({ key }: Keyed): QueryKey => [...key, 'row'],
  row: ({ key }: Keyed, id: string): QueryKey => [...key, 'row', id],
}

export const paramsOfKey = (listKey: QueryKey) => parseJson(String(listKey.at(-1)))

export const isArchiveListKey = (source: { isArchiveList?(params: unknown): boolean }, listKey: QueryKey) =>
  nullIfThrown(() => source.isArchiveList?.(paramsOfKey(listKey))) === true

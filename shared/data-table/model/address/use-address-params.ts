import {
  type HistoryMode,
  listenPageAddress,
  pageParams,
  pageQuery,
  writeAddressParams,
} from '@quendal/data-table/rules/address/page-address'
import { parseJson } from '@quendal/kit/parse-json'
import { stableJson } from '@quendal/kit/stable-json'
import { useCallback, useMemo, useSyncExternalStore } from 'react'

const outsideThePage = () => ''

/** The page's parameters. Whoever reads them is drawn anew when a table writes one, and on Back and Forward. */
export function useAddressParams(): URLSearchParams {
  const query = useSyncExternalStore(listenPageAddress, pageQuery, outsideThePage)
  return useMemo(() => new URLSearchParams(query), [query])
}

/** How a value is written into an address. */
interface AddressCodec<Value> {
  read(text: string | null): Value
  /** The empty text removes the key. */
  write(value: Value): string
}

export const TEXT_PARAM: AddressCodec<string> = { read: (text) => text ?? '', write: (text) => text }

/** Make it once, outside the component. What fails the check reads as the default, and the default isn't written. */
function jsonParam<Value>(fallback: Value, check: (value: unknown) => value is Value): AddressCodec<Value> {
  return {
    read(text) {
      const value = parseJson(text ?? '')
      return check(value) ? value : fallback
    },
    write: (value) => (stableJson(value) === stableJson(fallback) ? '' : JSON.stringify(value)),
  }
}

const isIdList = (value: unknown): value is readonly string[] =>
  Array.isArray(value) && value.every((id) => typeof id === 'string')

export const ID_LIST_PARAM = jsonParam<readonly string[]>([], isIdList)

type SetAddressParam<Value> = (value: Value, options?: { readonly history?: HistoryMode }) => void

/** One key of the page's address as state. Without a word on it, a change adds a history entry. */
export function useAddressParam<Value>(key: string, codec: AddressCodec<Value>): [Value, SetAddressParam<Value>] {
  const text = useSyncExternalStore(
    listenPageAddress,
    () => pageParams().get(key),
    () => null,
  )
  const value = useMemo(() => codec.read(text), [codec, text])
  const setValue = useCallback<SetAddressParam<Value>>(
    (next, { history = 'push' } = {}) => writeAddressParams({ [key]: codec.write(next) }, history),
    [key, codec],
  )
  return [value, setValue]
}

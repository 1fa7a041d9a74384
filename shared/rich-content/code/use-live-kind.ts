import { parseJson } from '@quendal/kit/parse-json'
import { isJsonFenceLanguage, isKindJsonText, valueHasLiveKind } from '@quendal/rich-content/kind-json/kind-signals'
import { useMemo } from 'react'

/** The value that the code writes, when it is of a kind that can be drawn; nothing for any other code. */
export function useLiveKind(code: string, language: string | undefined, isWanted: boolean): unknown {
  return useMemo(() => {
    if (!isWanted || !isJsonFenceLanguage(language) || !isKindJsonText(code)) return undefined
    const value = parseJson(code)
    return valueHasLiveKind(value) ? value : undefined
  }, [code, language, isWanted])
}

import { parseJson } from '@quendal/kit/parse-json'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { KindValueFrontDoor } from '@quendal/rich-content/blocks/app-bindings/values'
import { useMemo } from 'react'

type Sources = Pick<ArtifactProps, 'raw' | 'data'>

/** The value itself, or the one that the text holds. A text that is no JSON is a value, too. */
export function shownValue({ raw, data }: Sources): unknown {
  if (data != null && typeof data !== 'string') return data
  const text = data ?? raw
  if (!text) return null
  const read = parseJson(text)
  return read === undefined ? text : read
}

/** A structured value, such as a record of a table. */
export default function KindValueArtifact({ raw, data, mode }: ArtifactProps) {
  const value = useMemo(() => shownValue({ raw, data }), [raw, data])
  const view = <KindValueFrontDoor value={value} />
  return mode === 'canvas' ? <div className="h-full overflow-auto p-2">{view}</div> : view
}

import type { RecordAddressValue } from '@quendal/records/record-address'
import { RecordHole } from '@quendal/rich-content/html/sandbox/render-blocks/record-hole'
import { awaitHostLoader } from '@quendal/rich-content/loader'
import { useHostCapability } from '@quendal/rich-content/store'
import { useEffect } from 'react'

const nobodyAsks = () => {}

/** A record in its own shape, as framed pages show it too. */
export function RecordShape({ address }: { address: RecordAddressValue }) {
  const renderers = useHostCapability('renderBlockRenderers')
  useEffect(() => void awaitHostLoader(), [])
  return renderers && <RecordHole address={address} renderers={renderers} onState={nobodyAsks} />
}

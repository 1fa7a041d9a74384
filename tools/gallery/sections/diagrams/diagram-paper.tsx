/*
 * Shows the printed form of each sample diagram, and of one map, as a picture. Paper asks for the
 * form in an effect and draws it once it has come.
 */
import { diagramPrintForm } from '@quendal/diagrams/print-form'
import { useEffect, useState } from 'react'
import { Example } from '../../example'
import * as diagrams from '../../samples/diagrams'
import { MAPS } from '../../samples/maps'

export const title = 'Diagrams on paper'

/**
 * The value is sent as JSON text. The SVG is percent-encoded, since a bare # would end the data
 * address early.
 */
function Paper({ type, value }: { readonly type: string; readonly value: unknown }) {
  const [picture, setPicture] = useState<{ readonly svg: string; readonly alt?: string }>()
  useEffect(() => {
    // Promise.resolve lets a plain result and a promise take the same path. A form without an svg
    // member sets nothing, so the waiting line stays.
    Promise.resolve(diagramPrintForm({ source: 'artifact', type, body: JSON.stringify(value) })).then((form) => {
      if (form && 'svg' in form) setPicture(form)
    })
  }, [type, value])
  if (!picture) return <p aria-busy>It is being drawn.</p>
  return (
    <img
      className="max-h-120 max-w-full bg-white"
      src={`data:image/svg+xml,${encodeURIComponent(picture.svg)}`}
      alt={picture.alt}
    />
  )
}

export default () => (
  <>
    {Object.entries(diagrams).map(([name, diagram]) => (
      <Example key={name} title={diagram.title ?? name}>
        <Paper type="diagram" value={diagram} />
      </Example>
    ))}
    <Example title="A map">
      <Paper type="visual_map" value={MAPS.workflow} />
    </Example>
  </>
)

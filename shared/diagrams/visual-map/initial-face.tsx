import { useId, useMemo } from 'react'
import { cleanDrawing } from '../mermaid/drawing/clean'
import { withSvgTheme } from './draw'

interface MarkupProps {
  readonly svg: string
  readonly className?: string
}

/** Markup that is clean already. */
export const Markup = ({ svg, className }: MarkupProps) => (
  // biome-ignore lint/security/noDangerouslySetInnerHtml: Every drawing is cleaned, or comes from the map engine.
  <div className={className} dangerouslySetInnerHTML={{ __html: svg }} />
)

/** Drawings that came with the map come from anywhere. */
export function useCleanDrawing(svg: string | undefined, theme: string): string | undefined {
  return useMemo(() => (svg ? withSvgTheme(cleanDrawing(svg), theme) : undefined), [svg, theme])
}

interface FacesProps {
  readonly wide: string
  readonly narrow: string
  readonly narrowMaxPx: number
}

/** Both faces, of which the width of the container shows one: nobody has measured it yet. */
export function WideNarrowFaces({ wide, narrow, narrowMaxPx }: FacesProps) {
  const id = `map${useId().replace(/[^\w-]/g, '')}`
  const hidden = '{ height: 0; overflow: hidden }'
  return (
    <div id={id}>
      <style>
        {`@container (width > ${narrowMaxPx + 0.5}px) { #${id} > .narrow ${hidden} }
@container (width <= ${narrowMaxPx + 0.5}px) { #${id} > .wide ${hidden} }`}
      </style>
      <Markup className="wide" svg={wide} />
      <Markup className="narrow" svg={narrow} />
    </div>
  )
}

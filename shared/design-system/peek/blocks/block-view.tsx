/*
 * Turns blocks, which are plain data, into the lines of a card. The view is chosen by the key a
 * block carries, and a property or fact then picks its own form from the fields that are filled.
 */
import { MissingTag, PropertyRow } from '@quendal/design-system/property-row'
import { PeekOutboundLink } from '../links'
import { PeekLine } from '../pieces/line'
import { PeekTags } from '../pieces/tags'
import {
  isPartBlock,
  isPropertyBlock,
  isSectionBlock,
  type PeekBlock,
  type PeekFactBlock,
  type PeekPropertyBlock,
  peekBlockKey,
} from './block'
import { PeekPropertyEditor } from './property-editor'
import { PeekEntity, PeekPart } from './renderers'
import { SectionBlockView } from './section-block'

/**
 * The first match wins: editor, chips, missing tag, then the value. An empty chip list falls
 * through, so chips [] with value "" shows the missing tag, or nothing if there is none.
 */
function propertyValue(block: PeekPropertyBlock) {
  const { edit, chips, value, missing, href } = block
  if (edit) return <PeekPropertyEditor block={block} edit={edit} />
  if (chips?.length) return <PeekTags tags={chips} />
  if (!value) return missing && <MissingTag>{missing}</MissingTag>
  return <PeekOutboundLink href={href}>{value}</PeekOutboundLink>
}

export function PeekProperty({ block }: { block: PeekPropertyBlock }) {
  return (
    <PropertyRow label={block.property} className="border-0 py-0">
      {propertyValue(block)}
    </PropertyRow>
  )
}

function Fact({ block: { fact, meta, href, glyph, entity, muted, wrap } }: { block: PeekFactBlock }) {
  // An entity goes before a href, and its line takes only the icon and the name.
  if (entity) {
    return (
      <PeekLine icon={glyph}>
        <PeekEntity entity={entity} name={fact} />
      </PeekLine>
    )
  }
  return (
    <PeekLine icon={glyph} meta={meta} tone={muted ? 'muted' : 'content'} wrap={wrap}>
      {href ? <PeekOutboundLink href={href}>{fact}</PeekOutboundLink> : fact}
    </PeekLine>
  )
}

export function PeekBlockView({ block }: { block: PeekBlock }) {
  if (isPartBlock(block)) return <PeekPart part={block} />
  if (isPropertyBlock(block)) return <PeekProperty block={block} />
  return isSectionBlock(block) ? <SectionBlockView block={block} /> : <Fact block={block} />
}

/**
 * The index keeps two equal blocks apart. Without a list the result is undefined, which React
 * draws as nothing.
 */
export const blockViews = (blocks: readonly PeekBlock[] | undefined) =>
  blocks?.map((block, index) => <PeekBlockView key={peekBlockKey(block, index)} block={block} />)

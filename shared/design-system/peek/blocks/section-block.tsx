/*
 * Draws one section of a peek card from a plain data block. SectionBlockView goes through the
 * block's optional fields in a fixed order and hands each to its own piece, so a section may hold
 * several kinds of content at once. Text takes one of three paths: plain, markdown through the
 * app's part renderer, or markdown that folds. Rows are first turned into PeekRow values, where
 * one with an entity shows a reference in place of its text.
 */
import { useState } from 'react'
import { PeekOutboundLink } from '../links'
import { PeekCodeBlock } from '../pieces/code-block'
import { MoreItem, type PeekRow, PeekRows } from '../pieces/rows'
import { PeekSection } from '../pieces/section'
import { PeekTags } from '../pieces/tags'
import { CHARACTERS_PER_LINE, PeekText, UnfoldButton } from '../pieces/text'
import type { PeekSectionBlock, PeekSectionRow } from './block'
import { PeekInputPreview } from './input-preview'
import { PeekEntity, PeekPart } from './renderers'
import { PeekToken } from './token'

/**
 * Serves both as the line height and as the factor of the folded height, so a cut falls on whole
 * lines of body text: a clamp of 4 gives 6.5em, which is four lines.
 */
const MARKDOWN_LINE_EM = 1.625

export function PeekExpandableMarkdown({ text, clamp }: { text: string; clamp: number }) {
  const [unfolded, setUnfolded] = useState(false)
  // An estimate from the source text, with nothing measured. Either too many characters or too
  // many non-blank lines will do: at a clamp of 3, four short lines count as cut, while three with
  // blank lines between them do not. It does not depend on the fold, so the button stays to fold
  // the text again.
  const isCut =
    text.length > clamp * CHARACTERS_PER_LINE || text.split('\n').filter((line) => line.trim()).length > clamp
  const folded = isCut && !unfolded ? { maxHeight: `${clamp * MARKDOWN_LINE_EM}em`, overflow: 'hidden' } : undefined
  return (
    <div className="flex flex-col gap-0.5">
      <div
        data-peek-expandable-markdown={unfolded ? 'open' : 'cut'}
        style={{ lineHeight: MARKDOWN_LINE_EM, ...folded }}
      >
        <PeekPart part={{ part: 'markdown', text }} />
      </div>
      {isCut && <UnfoldButton unfolded={unfolded} onChange={setUnfolded} />}
    </div>
  )
}

export function PeekItems({ items, limit }: { items: readonly string[]; limit?: number }) {
  // A missing limit shows the whole list, while a limit of 0 is kept and shows none. Seven items
  // with a limit of 5 draw five and pass 2 to MoreItem.
  const shown = items.slice(0, limit ?? items.length)
  return (
    <ul className="list-disc space-y-0.5 ps-4 marker:text-disabled-foreground">
      {shown.map((item, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text may come twice, and none has a state.
        <li key={index}>{item}</li>
      ))}
      <MoreItem count={items.length - shown.length} />
    </ul>
  )
}

function SectionText({ block: { text, markdown, expandable, clamp, breaks } }: { block: PeekSectionBlock }) {
  if (!text) return null
  if (!markdown) return <PeekText {...{ expandable, clamp, breaks }}>{text}</PeekText>
  // Folding needs a clamp to fold to; without one, expandable has no effect on markdown. The
  // folding path passes no clamp to the part, since its own box does the cutting.
  return expandable && clamp ? (
    <PeekExpandableMarkdown text={text} clamp={clamp} />
  ) : (
    <PeekPart part={{ part: 'markdown', text, clamp }} />
  )
}

function rowOf({ entity, ...row }: PeekSectionRow, index: number): PeekRow {
  // The undefined href and onSelect are there on purpose: spread last, they switch off the row's
  // own link and press, and leave the entity as the thing to follow.
  const reference = entity && {
    text: <PeekEntity entity={entity} name={row.text} />,
    href: undefined,
    onSelect: undefined,
  }
  // The index keeps the keys of two rows with the same text apart. The title stays the plain text
  // even where an entity replaces what is drawn.
  return { ...row, key: `${index}:${row.text}`, title: row.text, ...reference }
}

export function SectionBlockView({ block }: { block: PeekSectionBlock }) {
  const { tags, items, rows, limit, code, token, links } = block
  return (
    <PeekSection label={block.section} icon={block.glyph} tone={block.tone} source={block.source}>
      <SectionText block={block} />
      {tags && <PeekTags tags={tags} />}
      {items && <PeekItems items={items} limit={limit} />}
      {rows && <PeekRows rows={rows.map(rowOf)} numbered={block.numbered} limit={limit} />}
      {code && <PeekCodeBlock {...code} />}
      <PeekInputPreview section={block} />
      {token && <PeekToken token={token} />}
      {block.visual}
      {links && (
        <ul className="space-y-1.5">
          {links.map(({ text, href }) => (
            <li key={`${text} ${href}`} className="truncate">
              <PeekOutboundLink href={href}>{text}</PeekOutboundLink>
            </li>
          ))}
        </ul>
      )}
    </PeekSection>
  )
}

import { cn } from '@quendal/design-system/cn'
import type { PeekBlock } from '@quendal/design-system/peek/blocks/block'
import { PeekHoverCard } from '@quendal/design-system/peek/surfaces/hover-card'
import { Tile, type TileProps } from '@quendal/design-system/tile'
import { type ReactElement, useState } from 'react'
import { CONTACT_STATE_LABEL, type ContactState } from '../state'
import { ContactCard, type ContactCardProps } from './contact-card'
import { ContactCopyButton } from './copy-button'
import type { StartedSearch } from './web-search'

/** The props of every contact value. */
export interface ContactValueLook {
  /** Whom the value belongs to. */
  owner?: string
  state?: ContactState
  /** Whether the value opens a card. */
  peek?: boolean
  /** Further entries of the card. */
  about?: readonly PeekBlock[]
}

interface ContactValueFrameProps extends Omit<ContactValueLook, 'owner'>, Pick<ContactCardProps, 'record' | 'query'> {
  /** The noun of the value, as it reads in a sentence. */
  kind: string
  glyph?: ReactElement
  text: string
  copyText: string
  /** Lets the text wrap, also at its own line breaks. */
  wrap?: boolean
}

/**
 * Who copies a sentence with a value in it gets one line: the engine breaks the copied text at every block, and all
 * that stands in a flex box is one. The copy button lies over the room at the end.
 */
const INLINE_CLASS = 'inline-block! max-w-full align-middle'
const GLYPH_CLASS = 'me-(--orvek-control-gap) inline-block! align-middle'
const INLINE_TILE_CLASS = [
  'w-auto! [&_.orvek-tile-text]:inline! [&_.orvek-tile-title]:inline!',
  '[&_.orvek-tile-icon]:me-(--orvek-control-gap) [&_.orvek-tile-icon]:inline-block! [&_.orvek-tile-icon]:align-middle',
]
/** In a paragraph no room is kept for the button. It lies over the end of the value that is pointed at. */
const IN_TEXT_BUTTON_CLASS = [
  'in-[p]:bg-popover! in-[p]:opacity-0 in-[p]:pointer-coarse:hidden',
  '[.contact-value:focus-within_&]:opacity-100! group-hover/contact:opacity-100!',
]
/** The lines of an address stand below each other, not below its icon. */
const HANGING_ICON_CLASS =
  'relative ps-7! [&_.orvek-tile-icon]:absolute! [&_.orvek-tile-icon]:start-1.5 [&_.orvek-tile-icon]:top-1'

export function ContactValueFrame(props: ContactValueFrameProps) {
  const { kind, glyph, text, copyText, state = 'ok', peek = true, wrap = false, ...card } = props
  const isOk = state === 'ok'
  const shown = (
    <>
      <span className={cn(wrap && 'whitespace-pre-line', !isOk && 'text-muted-foreground line-through')}>{text}</span>
      {!isOk && <span className="text-muted-foreground"> · {CONTACT_STATE_LABEL[state]}</span>}
    </>
  )
  return (
    <span
      // Numbers and addresses keep their order in a text that runs the other way.
      dir="auto"
      data-orvek-contact-value={kind}
      data-state={state}
      className="contact-value group/contact relative inline-block max-w-full pe-7 align-middle in-[p]:pe-0"
    >
      {peek ? (
        <PeekingValue {...card} label={text} icon={glyph} title={shown} wrapTitle={wrap} />
      ) : (
        <span className={cn(INLINE_CLASS, wrap ? 'wrap-anywhere' : 'truncate')}>
          {glyph && (
            <span className={cn(GLYPH_CLASS, 'text-muted-foreground *:size-(--orvek-control-glyph)')} aria-hidden>
              {glyph}
            </span>
          )}
          {shown}
        </span>
      )}
      <ContactCopyButton
        kind={kind}
        text={copyText}
        className={cn('absolute! end-0', IN_TEXT_BUTTON_CLASS, wrap ? 'top-0' : 'top-1/2 -translate-y-1/2')}
      />
    </span>
  )
}

interface PeekingValueProps
  extends Pick<ContactCardProps, 'record' | 'about' | 'query'>,
    Pick<TileProps, 'icon' | 'title' | 'wrapTitle'> {
  label: string
}

/** Shows the card while the value is hovered or focused, and once pressed until it is closed outright. */
function PeekingValue({ label, icon, title, wrapTitle, ...card }: PeekingValueProps) {
  const [hovered, setHovered] = useState(false)
  const [pinned, setPinned] = useState(false)
  const [search, setSearch] = useState<StartedSearch>()

  function press() {
    setHovered(true)
    setPinned((before) => !before)
  }
  function close() {
    setHovered(false)
    setPinned(false)
  }
  return (
    <PeekHoverCard
      open={hovered}
      onOpenChange={setHovered}
      onDismiss={() => setPinned(false)}
      label={label}
      trigger={
        <Tile
          {...{ icon, title, wrapTitle }}
          dense
          fit
          hug
          variant="quiet"
          className={cn(INLINE_CLASS, INLINE_TILE_CLASS, wrapTitle ? icon && HANGING_ICON_CLASS : 'truncate')}
          aria-haspopup="dialog"
          onClick={press}
        />
      }
    >
      <ContactCard {...card} search={search} onSearch={setSearch} pinned={pinned} onClose={close} />
    </PeekHoverCard>
  )
}

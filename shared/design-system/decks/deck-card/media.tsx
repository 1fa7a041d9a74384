/*
 * Draws a card's pictures and the buttons that switch its members on and off. Media comes as a
 * record with a string `src`, which becomes an `<img>`, or as a ready React node, which is
 * rendered as it is. The grid keeps no state of its own: the caller passes the ids that are off,
 * and a press hands the member's id back through `onToggle`.
 */
import type { CardMember, DeckItem, Media, Picture } from '@quendal/design-system/deck-rules/records'
import { CheckGlyph } from '@quendal/icons/glyphs'
import { isRecord } from '@quendal/kit/unknown-value'
import { isValidElement, type ReactNode, type SyntheticEvent } from 'react'

/**
 * React elements are objects too, so they are ruled out before `src` is looked at.
 */
const isPicture = (media: Media | undefined): media is Picture =>
  isRecord(media) && !isValidElement(media) && typeof media.src === 'string'

/**
 * Only undefined, null and false count as no media; 0 or an empty string still passes.
 */
export const hasMedia = (media: Media | undefined): boolean => media !== undefined && media !== null && media !== false

const drawn = (media: Media): ReactNode =>
  isPicture(media) ? <img src={media.src} alt={media.alt ?? ''} draggable={false} /> : (media as ReactNode)

export function MediaElement({ media, size }: { media: Media; size?: 'small' }) {
  return (
    <span className="orvek-sd-media" data-shape={(isPicture(media) && media.shape) || 'square'} data-size={size}>
      {drawn(media)}
    </span>
  )
}

/** Never more than twice its own size, or it would only show its pixels. */
function limitSize({ currentTarget: image }: SyntheticEvent<HTMLImageElement>): void {
  // The natural size is known only once the image has loaded, so this runs from `onLoad`: a 120 by
  // 80 image may grow to 240 by 160.
  image.style.maxWidth = `${image.naturalWidth * 2}px`
  image.style.maxHeight = `${image.naturalHeight * 2}px`
}

function Photo({ media }: { media: Media }) {
  if (!isPicture(media)) return <span className="orvek-sd-photo-node">{media as ReactNode}</span>
  const { src, alt = '', shape } = media
  return (
    <img className="orvek-sd-photo-img" src={src} alt={alt} data-shape={shape} draggable={false} onLoad={limitSize} />
  )
}

interface MemberButtonProps {
  member: CardMember
  isOff: boolean
  onToggle(id: string): void
  children: ReactNode
}

export function MemberButton({ member, isOff, onToggle, children }: MemberButtonProps) {
  return (
    <button
      type="button"
      className="orvek-sd-member"
      aria-pressed={!isOff}
      data-off={isOff ? '' : undefined}
      onClick={() => onToggle(member.id)}
    >
      {children}
      <span>{member.label}</span>
    </button>
  )
}

interface PhotoGridProps {
  item: Pick<DeckItem, 'media' | 'members'>
  off: readonly string[]
  onToggle(id: string): void
}

export function PhotoGrid({ item: { media, members = [] }, off, onToggle }: PhotoGridProps) {
  // One member with media is enough for the grid. The item's own media is then not drawn, and
  // members without a picture still get a tile with their button.
  if (members.some((member) => hasMedia(member.media))) {
    return (
      <div className="orvek-sd-photo" data-count={members.length} data-testid="swipe-deck-photo-grid">
        {members.map((member) => {
          const isOff = off.includes(member.id)
          return (
            <div key={member.id} className="orvek-sd-photo-tile" data-off={isOff ? '' : undefined}>
              {hasMedia(member.media) && <Photo media={member.media} />}
              <MemberButton member={member} isOff={isOff} onToggle={onToggle}>
                <CheckGlyph aria-hidden />
              </MemberButton>
            </div>
          )
        })}
      </div>
    )
  }
  return hasMedia(media) ? (
    <div className="orvek-sd-photo">
      <Photo media={media} />
    </div>
  ) : null
}

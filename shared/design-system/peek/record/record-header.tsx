/*
 * Maps a record's fields onto the slots of `PeekHeader`, building the toned subtitle and the
 * trailing controls on the way. It keeps no state: toggling, stepping and closing all call
 * functions that come in with the props.
 */
import { isGiven } from '@quendal/design-system/children'
import { Chip } from '@quendal/design-system/chip'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import { RecordId } from '@quendal/design-system/record-id'
import { StarGlyph } from '@quendal/icons/glyphs'
import { PeekHeader } from '../card/header'
import { QuietDoor } from '../doors/door-button'
import { glyphElement } from '../pieces/glyph'
import { PeekAvatar } from '../pieces/media'
import { toneOf } from '../pieces/tones'
import type { PeekFavorite, PeekRecord } from './record'
import { PeekStepper } from './stepper'

/**
 * The star follows `on` as the record gives it. A press only calls `onToggle`, so the look changes
 * once a record with another `on` is drawn.
 */
function FavoriteToggle({ on, onToggle }: PeekFavorite) {
  return (
    <QuietDoor
      label={on ? 'Remove from favorites' : 'Add to favorites'}
      pressed={on}
      data-peek-favorite=""
      icon={<StarGlyph fill={on ? 'currentColor' : 'none'} />}
      onClick={() => onToggle()}
    />
  )
}

/**
 * Made once, since it takes nothing from the record. The `sr-only` word gives screen readers a
 * title to read meanwhile.
 */
const PENDING_TITLE = (
  <>
    <span className="sr-only">Loading</span>
    <Skeleton shape="line" width="5xl" className="my-0.75" />
  </>
)

/**
 * `onClose` comes apart from the record because `Peek` withholds it when the footer is drawn above
 * the header; the footer gets the record's own either way.
 */
export function RecordHeader({ record, onClose }: { record: PeekRecord; onClose: (() => void) | undefined }) {
  const { subtitle, subtitleTone, avatar, stepper, statusControl, badge, favorite } = record
  // Falsy without a subtitle or a tone, and then the plain subtitle is used below; a tone alone
  // makes no empty span.
  const tonedSubtitle = isGiven(subtitle) && subtitleTone && (
    <span className="orvek-peek-toned font-medium" data-tone={toneOf(subtitleTone)}>
      {subtitle}
    </span>
  )
  // Tested before the fragment is made, because a fragment is truthy even when nothing in it is
  // drawn.
  const trailing = (stepper || isGiven(statusControl) || badge || favorite) && (
    <>
      {stepper && <PeekStepper {...stepper} />}
      {isGiven(statusControl) && <div data-peek-status-control="">{statusControl}</div>}
      {badge && (
        <Chip
          data-peek-badge=""
          className="max-w-28"
          label={badge.text}
          tone={badge.tone ?? 'neutral'}
          icon={glyphElement(badge.glyph)}
        />
      )}
      {favorite && <FavoriteToggle {...favorite} />}
    </>
  )
  // An avatar wins over the glyph, and the pinned line needs both a favorite that is on and a
  // label for it.
  return (
    <PeekHeader
      title={record.titlePending ? PENDING_TITLE : record.title}
      subtitle={tonedSubtitle || subtitle}
      leading={avatar ? <PeekAvatar {...avatar} /> : glyphElement(record.glyph)}
      trailing={trailing}
      pinned={favorite?.on && favorite.pinnedLabel}
      id={record.showId === true && <RecordId value={record.id} label={record.kind} />}
      onClose={onClose}
    />
  )
}

/*
 * Sets a candidate's picture beside its name and whatever else is known, leaving out the line of
 * any detail that is missing. Name and initial come from the helpers in ./candidate, so someone
 * with only a handle is still called by it. With a peek record the whole block becomes the trigger
 * of a hover card; without one it is returned as it is.
 */
import type { Word } from '@quendal/design-system/attributes'
import { Avatar, AvatarFallback, AvatarImage } from '@quendal/design-system/avatar'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Peek } from '@quendal/design-system/peek/record/peek'
import type { PeekRecord } from '@quendal/design-system/peek/record/record'
import { PeekHoverCard } from '@quendal/design-system/peek/surfaces/hover-card'
import { BadgeCheckGlyph } from '@quendal/icons/glyphs'
import { type Candidate, candidateInitial, candidateLabel, clampName, formatAudience } from './candidate'

export interface CandidateIdentityProps {
  candidate: Candidate
  size?: Word<'row' | 'stage'>
  /** Opens as a card. */
  peek?: PeekRecord | null
  /** Strikes the name through. */
  struck?: boolean
  className?: string
}

/**
 * The badge is a sibling of the Avatar and not its child, because the Avatar's overflow-hidden
 * would clip it at the corner. Without an imageUrl no image is mounted, and the fallback shows the
 * mark or else the initial.
 */
function Picture({ candidate, size }: Pick<CandidateIdentityProps, 'candidate' | 'size'>) {
  const { imageUrl, imageFit, mark, badge } = candidate
  // A logo gets a squarer frame, a card background and some padding, so that its corners aren't
  // cut by the circle. A missing imageFit counts as 'cover'.
  const isLogo = imageFit === 'contain'
  return (
    <span className="relative shrink-0">
      <Avatar
        data-candidate-avatar=""
        size={size === 'stage' ? 'lg' : 'md'}
        className={cn('border', isLogo && 'rounded-lg bg-card')}
      >
        {imageUrl && (
          <AvatarImage
            src={imageUrl}
            alt=""
            data-candidate-fit={isLogo ? 'contain' : 'cover'}
            className={cn(isLogo && 'object-contain p-0.5')}
          />
        )}
        <AvatarFallback className={cn(isLogo && 'rounded-none')}>{mark ?? candidateInitial(candidate)}</AvatarFallback>
      </Avatar>
      {isGiven(badge) && (
        <span
          data-candidate-badge=""
          className="absolute -end-1 -bottom-1 grid size-4 place-items-center rounded-full border bg-card *:size-2.5"
        >
          {badge}
        </span>
      )}
    </span>
  )
}

const LINE = 'text-footnote text-muted-foreground'

/** A candidate's picture with what is known of it. */
export function CandidateIdentity({ candidate, size = 'row', peek, struck, className }: CandidateIdentityProps) {
  const { name, handle, followers, followersLabel = 'followers', platform, detail, bio } = candidate
  const label = candidateLabel(candidate)
  // Compared with undefined and not by truth, so that an audience of 0 is still told.
  const audience = followers === undefined ? undefined : `${formatAudience(followers)} ${followersLabel}`
  const meta = [name && handle, audience].filter(Boolean).join(' · ')
  // Makes the plain div reachable by keyboard and gives it a role that can carry the label.
  // Without a peek this is null or undefined, which spreads to nothing.
  const trigger = peek && ({ role: 'group', 'aria-label': label, tabIndex: 0 } as const)
  // The name can be shortened twice, by clampName in the text and by the two-line clamp on screen,
  // so its title holds the whole label.
  const identity = (
    <div
      {...trigger}
      data-candidate-identity=""
      className={cn('flex min-w-0 items-start gap-2.5 text-start', trigger && 'focus-ring rounded-lg', className)}
    >
      <Picture candidate={candidate} size={size} />
      <div dir="auto" className="wrap-anywhere min-w-0">
        <div className="flex items-start gap-1 text-headline">
          <span data-candidate-name="" title={label} className={cn('line-clamp-2', struck && 'line-through')}>
            {clampName(label)}
          </span>
          {candidate.verified && (
            <BadgeCheckGlyph
              data-candidate-verified=""
              role="img"
              aria-hidden={false}
              aria-label="Verified"
              className="mt-0.5 size-4 shrink-0 text-primary-ink"
            />
          )}
        </div>
        {meta && (
          <div title={meta} className={cn(LINE, 'truncate')}>
            {meta}
          </div>
        )}
        {platform && (
          <div data-candidate-platform="" title={platform} className={cn(LINE, 'truncate')}>
            {platform}
          </div>
        )}
        {detail && (
          <div title={detail} className={cn(LINE, 'truncate')}>
            {detail}
          </div>
        )}
        {bio && <div className={cn(LINE, 'line-clamp-2')}>{bio}</div>}
      </div>
    </div>
  )
  if (!peek) return identity
  return (
    <PeekHoverCard trigger={identity} label={label} side="bottom" align="start">
      <Peek record={peek} size="sm" />
    </PeekHoverCard>
  )
}

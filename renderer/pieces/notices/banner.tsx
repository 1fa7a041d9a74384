import { cn } from '@quendal/design-system/cn'
import { noticeFingerprint } from '@quendal/design-system/notices/lists'
import { XGlyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { isOfflineOrTimedOutText, isRawErrorText, peopleErrorSentence } from '@quendal/kit/error-sentences'
import { ownValue } from '@quendal/kit/own-value'
import { type ComponentProps, type ReactNode, use, useState } from 'react'
import { KitButton } from '../button'
import { KitIconButton } from '../icon-button'
import { KitText } from '../text'
import { NoticeStackContext } from './context'
import { BANNER_TONES, type BannerTone } from './tones'
import { useBannerPlace } from './use-banner-place'

export interface KitBannerProps extends Omit<ComponentProps<'div'>, 'title' | 'children'> {
  tone?: BannerTone
  /** In place of the tone's glyph. */
  icon?: ReactNode
  title?: ReactNode
  message?: ReactNode
  actions?: ReactNode
  /** What the copy button copies. */
  detail?: string
  detailLabel?: string
  onDismiss?(): void
  /** How often it happened, where the owner has counted already. */
  count?: number
}

export function KitBanner({
  tone: givenTone = 'neutral',
  icon,
  title: givenTitle,
  message: givenMessage,
  actions,
  detail,
  detailLabel = 'Copy details',
  onDismiss,
  count: givenCount = 1,
  className,
  ...props
}: KitBannerProps) {
  const stack = use(NoticeStackContext)
  const inStack = stack !== null
  const [copied, setCopied] = useState(false)

  const inWords = (text: ReactNode, needsWords: (text: string) => boolean) =>
    typeof text === 'string' && needsWords(text) ? peopleErrorSentence(text, null, { card: inStack }) : text
  const title = inWords(givenTitle, isRawErrorText)
  const message = inWords(givenMessage, (text) => isRawErrorText(text) || (inStack && isOfflineOrTimedOutText(text)))
  const tone = ownValue(BANNER_TONES, givenTone) ? givenTone : 'neutral'
  const place = useBannerPlace(stack, noticeFingerprint(tone, title, message), onDismiss)
  if (!place) return null

  const { wash, ink, Glyph, role } = BANNER_TONES[tone]
  const count = Math.max(givenCount, place.count)
  // The button gets no promise, or it would show a copy that failed as done.
  const copy = (text: string) => void copyTextToClipboard(text).then((done) => done && setCopied(true))

  return (
    <div
      role={role}
      data-slot="banner"
      data-tone={tone}
      data-float={inStack ? '' : undefined}
      data-count={count > 1 ? count : undefined}
      className={cn(
        'flex min-h-row gap-2.5 rounded-group px-3 py-2',
        inStack ? 'items-start' : ['items-center', wash],
        className,
      )}
      {...props}
    >
      <span className={cn('flex h-control-sm shrink-0 items-center self-start *:size-icon', ink)}>
        {icon ?? <Glyph strokeWidth={1.75} />}
      </span>
      <div data-slot="banner-body" className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2.5 gap-y-1.5">
        <div data-slot="banner-text" title={detail} className="wrap-anywhere min-w-0 grow basis-56 py-0.5">
          <KitText data-slot="banner-title" emphasized title={inStack && typeof title === 'string' ? title : undefined}>
            {title}
            {count > 1 && (
              <span data-slot="banner-count" className="ml-1.5 font-normal text-label-secondary">
                ×{count}
              </span>
            )}
          </KitText>
          {message && (
            <KitText as="p" data-slot="banner-message" tone="secondary" selectable>
              {message}
            </KitText>
          )}
        </div>
        {(detail || actions) && (
          <div data-slot="banner-actions" className="ml-auto flex flex-wrap items-center justify-end gap-2">
            {detail && (
              <KitButton variant="plain" size="sm" onClick={() => copy(detail)}>
                {copied ? 'Copied' : detailLabel}
              </KitButton>
            )}
            {actions}
          </div>
        )}
      </div>
      <KitIconButton
        size="sm"
        label="Dismiss"
        icon={<XGlyph />}
        className="-mr-1 self-start"
        onClick={place.dismissAll}
      />
    </div>
  )
}

import type { ReactNode } from 'react'
import { KitButton } from '../pieces/button'

export interface Provider {
  readonly id: string
  readonly label: string
  /** The shapes of its mark, in a 24-unit square. */
  readonly mark?: ReactNode
  onSelect(): void
}

function ProviderMark({ provider: { id, mark } }: { provider: Provider }) {
  if (!mark) return null
  return (
    <svg data-provider-mark={id} viewBox="0 0 24 24" fill="currentColor" aria-hidden className="size-icon-lg">
      {mark}
    </svg>
  )
}

export function ProviderButtons({ providers, disabled }: { providers: readonly Provider[]; disabled?: boolean }) {
  return (
    <div className="flex gap-2">
      {providers.map((provider) => (
        // Each share of the row is a container, so that names give way when there are many providers too.
        <div key={provider.id} className="@container grid min-w-0 flex-1">
          <KitButton
            size="lg"
            data-provider={provider.id}
            title={provider.label}
            aria-label={provider.label}
            // They look switched off without `disabled`, which with a title would offer the label as a reason.
            {...(disabled && { disabled, title: undefined })}
            className="min-w-0 gap-2 px-2 disabled:[&_svg]:opacity-50 [&_svg]:size-icon-lg"
            onClick={provider.onSelect}
          >
            <ProviderMark provider={provider} />
            <span className={provider.mark ? '@max-[6rem]:hidden truncate' : 'truncate'}>
              {provider.label.replace(/^Continue with /, '')}
            </span>
          </KitButton>
        </div>
      ))}
    </div>
  )
}

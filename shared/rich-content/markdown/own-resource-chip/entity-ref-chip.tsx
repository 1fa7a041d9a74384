import type { Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { runReported } from '@quendal/design-system/press'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { RecordId } from '@quendal/design-system/record-id'
import { ExternalLinkGlyph, EyeGlyph } from '@quendal/icons/glyphs'
import { errorMessageText } from '@quendal/kit/error-sentences'
import { displayId } from '@quendal/kit/format'
import { entityRefHost, isModifiedClick, resolvedEntityRefHost } from '@quendal/records/entity-refs'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import { hookIdentityKey } from '@quendal/rich-content/contexts/hook-identity'
import { withKeyedOn } from '@quendal/rich-content/contexts/revisions'
import type { ReactNode } from 'react'
import { useEntityAddress, useEntityRegistry } from './use-entity-address'

export interface EntityRefChipProps {
  token: string
  id: string
  name?: string
  href?: string
  showIcon?: boolean
  disablePeek?: boolean
  disableNewTab?: boolean
  openInNewTab?: boolean
  wrap?: boolean | Word<'lines' | 'words'>
  /** The name takes the free width. */
  fill?: boolean
  labelClassName?: string
  nameClassName?: string
  alwaysShowActions?: boolean
  /** Quick look shows its words too. */
  labelledActions?: boolean
  extraActions?: ReactNode
  onOpen?: () => unknown
  className?: string
  children?: ReactNode
}

const WRAPS: Readonly<Record<string, string>> = {
  lines: 'wrap-break-word line-clamp-2',
  words: 'wrap-break-word',
  true: 'break-all',
  false: 'truncate',
}

const NEW_TAB = { target: '_blank', rel: 'noopener noreferrer', prefetch: false } as const

function Chip({
  token,
  id,
  name,
  href: given,
  showIcon = true,
  disablePeek = false,
  disableNewTab = false,
  openInNewTab = false,
  wrap = false,
  fill = false,
  labelClassName,
  nameClassName,
  alwaysShowActions = false,
  labelledActions = false,
  extraActions,
  onOpen,
  className,
  children,
}: EntityRefChipProps) {
  const { href, refusal, resolving } = useEntityAddress(token, id, given)
  const { configured, registry, hasPeek, openPeek, Link = WebPageLink, ErrorMenu } = resolvedEntityRefHost()
  const type = registry.canonical(token)
  const Icon = showIcon ? registry.describe(type)?.Icon : undefined

  const words = name?.trim()
  const label = words || displayId(id)
  const content = children ?? (words || <RecordId value={id} inert />)
  const canPeek = !disablePeek && hasPeek(type)
  const hasNewTab = href !== undefined && !disableNewTab && !openInNewTab
  const look = cn('min-w-0', WRAPS[String(wrap)] ?? WRAPS.false, fill && 'flex-1', nameClassName)

  function namePart(): ReactNode {
    if (href) {
      return (
        <Link
          href={href}
          {...(openInNewTab ? NEW_TAB : resolving && { prefetch: false })}
          data-tap-target=""
          title={openInNewTab ? `Open ${label} in a new tab` : `Open ${label}`}
          className={cn('focus-ring rounded-sm text-primary-ink hover:underline', look)}
          onClick={(event) => {
            event.stopPropagation()
            if (!onOpen || isModifiedClick(event)) return
            event.preventDefault()
            runReported(onOpen)
          }}
        >
          {content}
        </Link>
      )
    }
    if (onOpen) {
      return (
        <Button
          variant="link"
          placement="inline"
          title={`Open ${label}`}
          className={look}
          onClick={(event) => {
            event.stopPropagation()
            return onOpen()
          }}
        >
          {content}
        </Button>
      )
    }
    return (
      <>
        <span
          title={refusal ? errorMessageText(refusal) || label : label}
          data-agent-link-refused={refusal ? 'true' : undefined}
          data-agent-link-resolving={resolving ? 'true' : undefined}
          className={look}
        >
          {content}
        </span>
        {refusal !== undefined && ErrorMenu && <ErrorMenu error={refusal} />}
      </>
    )
  }

  return (
    <span
      data-entity-ref-host={configured ? undefined : 'unconfigured'}
      className={cn(
        'group/entity-ref inline-flex min-w-0 max-w-full items-center gap-1 align-bottom',
        labelClassName,
        className,
      )}
    >
      {Icon && <Icon className="size-3.5 shrink-0 text-muted-foreground" />}
      {namePart()}
      {(canPeek || hasNewTab || extraActions) && (
        <span
          data-entity-ref-controls=""
          data-reveal-on-hover={alwaysShowActions ? undefined : 'true'}
          className={cn(
            'inline-flex shrink-0 items-center',
            !alwaysShowActions &&
              'opacity-0 focus-within:opacity-100 group-hover/entity-ref:opacity-100 pointer-coarse:opacity-100',
          )}
        >
          {canPeek && (
            <Button
              variant="quiet"
              size="xs"
              icon={<EyeGlyph />}
              aria-label={`Quick look at ${label}`}
              title={`Quick look at ${label}`}
              onClick={(event) => {
                event.stopPropagation()
                openPeek({
                  kind: type,
                  id,
                  href: given,
                  anchor: event.currentTarget,
                  trigger: 'click',
                  fallbackHref: href,
                })
              }}
            >
              {labelledActions && 'Quick look'}
            </Button>
          )}
          {hasNewTab && (
            <Button variant="quiet" size="xs" icon={<ExternalLinkGlyph />} title={`Open ${label} in a new tab`} asChild>
              <Link href={href} {...NEW_TAB} aria-label={`Open ${label} in a new tab`} onClick={stopPropagation} />
            </Button>
          )}
          {extraActions}
        </span>
      )}
    </span>
  )
}

/** A record by its name, with the ways to open it that the page around has. */
export const EntityRefChip = withKeyedOn(Chip, () => {
  useEntityRegistry()
  return hookIdentityKey([entityRefHost()?.useAddress])
})

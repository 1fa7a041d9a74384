import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Spinner } from '@quendal/design-system/spinner'
import { ownValue } from '@quendal/kit/own-value'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type ElementType, type ReactNode, useRef } from 'react'
import { useBlockLabel } from '../claims/block-label'
import { useKindFullScreenTitle } from '../full-screen/state'
import { BlockMenuButton } from '../menu/block-menu-button'
import { useHeaderShowsBlockMenu } from '../menu/header-button'
import { BlockTypeLabel } from './block-type-label'
import { InlineTitle } from './inline-title'

/** How a title is set, by the place of its header. */
const BLOCK_HEADER_LOOKS = {
  /** A block in a message. */
  block: 'text-title-3',
  /** The view of a kind. */
  kind: 'text-title-3',
  'kind-md': 'text-title-3',
  /** A quiet line with a rule below it. */
  label: '',
} as const

interface BlockHeaderStat {
  readonly label: ReactNode
  readonly value: ReactNode
  readonly icon?: ReactNode
  /** The tooltip. */
  readonly title?: string
}

interface BlockHeaderRowProps {
  title?: ReactNode
  subtitle?: ReactNode
  icon?: ReactNode
  stats?: readonly BlockHeaderStat[]
  /** Marks what still arrives, with these words or with "Streaming". */
  streaming?: boolean | string
  /** The block's own buttons. */
  actions?: ReactNode
  /** Those of the embedding. */
  hostActions?: ReactNode
  fullScreen?: ReactNode
  /** The element that holds the title. */
  titleAs?: ElementType
  titleClassName?: string
  look?: WordOf<typeof BLOCK_HEADER_LOOKS>
  /** The title takes no more room than it needs. */
  shortTitle?: boolean
  /** Further attributes of the row. */
  markers?: Readonly<Record<`data-${string}`, string | undefined>>
  className?: string
}

export const HeaderTitleText = ({ text }: { text: string }) => <InlineTitle text={text} />

const drawn = (title: ReactNode): ReactNode => (typeof title === 'string' ? <HeaderTitleText text={title} /> : title)

const isShown = (part: ReactNode): boolean => part !== undefined && part !== null && part !== false && part !== ''

const sameWords = (title: ReactNode, typeLabel: string): boolean =>
  typeof title === 'string' && title.trim().toLowerCase() === typeLabel.trim().toLowerCase()

const Subtitle = ({ children, className }: { children: ReactNode; className?: string }) => (
  <span className={cn('wrap-anywhere min-w-0 text-footnote text-muted-foreground', className)}>{children}</span>
)

function Stats({ stats }: { stats: readonly BlockHeaderStat[] }) {
  return (
    <dl className="flex flex-wrap gap-x-3 text-footnote">
      {stats.map(({ label, value, icon, title }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two figures may have one name, and none keeps a state.
        <div key={index} title={title} className="flex flex-row-reverse items-center gap-1">
          <dt className="text-muted-foreground">{label}</dt>
          <dd className="font-semibold tabular-nums">
            {/* Screen readers hear nothing of a `dd` that is a flex box itself. */}
            <span className="flex items-center gap-1">
              {icon}
              {value}
            </span>
          </dd>
        </div>
      ))}
    </dl>
  )
}

/** A block's title with what can be done with the block. */
export function BlockHeaderRowBase(props: BlockHeaderRowProps & { typeLabel?: string }) {
  const { title, typeLabel, subtitle, icon, stats = [], streaming, actions, hostActions, fullScreen } = props
  const { titleAs: Title = 'span', titleClassName, look = 'block', shortTitle = false, markers, className } = props
  const row = useRef<HTMLDivElement>(null)
  const isUnified = useUnifiedBlocks()
  const showsMenu = useHeaderShowsBlockMenu(row)
  useKindFullScreenTitle(typeof title === 'string' && title.trim() ? title : typeLabel)

  const isBlock = look === 'block'
  const isKind = look === 'kind' || look === 'kind-md'
  const isShort = shortTitle && isUnified
  const subtitleAtEnd = isBlock && isShort
  // What stands beside a long title moves below it in a narrow place.
  const titleRoom = isShort ? 'shrink' : shortTitle ? 'flex-[1_1_6rem]' : 'flex-[1_1_12rem]'
  const label = typeLabel && !sameWords(title, typeLabel) && <BlockTypeLabel>{typeLabel}</BlockTypeLabel>
  return (
    <div
      ref={row}
      data-block-header=""
      {...markers}
      className={cn(
        'flex min-w-0 flex-wrap items-center gap-x-2 gap-y-1',
        look === 'label' && 'border-border border-b pb-1',
        className,
      )}
    >
      <div className={cn('flex min-w-0 items-center gap-2', titleRoom)}>
        {!isBlock && icon}
        <div className="min-w-0">
          <div className="flex min-w-0 flex-wrap items-center gap-x-2">
            {look === 'label' ? (
              <BlockTypeLabel className="truncate">{drawn(title)}</BlockTypeLabel>
            ) : (
              isShown(title) && (
                <Title
                  className={cn(
                    'flex min-w-0 items-center gap-2 [overflow-wrap:anywhere]',
                    ownValue(BLOCK_HEADER_LOOKS, look),
                    titleClassName,
                  )}
                >
                  {drawn(title)}
                </Title>
              )
            )}
            {label}
            {!isKind && !subtitleAtEnd && isShown(subtitle) && <Subtitle>{subtitle}</Subtitle>}
          </div>
          {isKind && isShown(subtitle) && <Subtitle className="block">{subtitle}</Subtitle>}
        </div>
      </div>
      {subtitleAtEnd && isShown(subtitle) && <Subtitle className="ml-auto">{subtitle}</Subtitle>}
      {stats.length > 0 && <Stats stats={stats} />}
      {streaming && (
        <span className="flex items-center gap-1.5 text-footnote text-muted-foreground">
          <Spinner size="xs" />
          {typeof streaming === 'string' ? streaming : 'Streaming'}
        </span>
      )}
      {(isShown(actions) || isShown(hostActions) || isShown(fullScreen) || showsMenu) && (
        <div
          className={cn(
            'flex max-w-full shrink-0 flex-wrap items-center justify-end gap-0.5',
            !subtitleAtEnd && 'ml-auto',
          )}
        >
          {actions}
          {hostActions}
          {showsMenu && <BlockMenuButton />}
          {fullScreen}
        </div>
      )}
    </div>
  )
}

/** The header of a block's view. Of several in one block the first says what type of block it is. */
export const BlockHeaderRow = (props: BlockHeaderRowProps) => (
  <BlockHeaderRowBase {...props} typeLabel={useBlockLabel()} />
)

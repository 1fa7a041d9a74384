import { cn } from '@quendal/design-system/cn'
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { CloudOffGlyph } from '@quendal/icons/glyphs'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { type BlockControlsModel, InlineControlField } from '@quendal/rich-content/artifacts/fields'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { useKindFullScreenTitle } from '@quendal/rich-content/blocks/full-screen/state'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import type { ElementType, ReactNode } from 'react'
import { UnreadText } from '../unread-text'

interface MissingGuideProps extends Pick<ArtifactProps, 'raw' | 'data' | 'serverData' | 'isStreamActive'> {
  canvasType: string
}

/** Stands for a guide that still arrives, or that can't be read. */
export const MissingGuide = ({ isStreamActive = false, ...props }: MissingGuideProps) =>
  isStreamActive ? <OrvekMiniLoader /> : <UnreadText {...props} />

interface GuideFrameProps {
  /** The type of the block, such as "recipe". */
  frame: string
  title: string
  /** With them the title can be changed in place. */
  controls?: BlockControlsModel
  titleAs?: ElementType
  actions: ReactNode
  /** Why the latest ticks aren't stored. */
  saveError?: string | null
  /** The view has a heading of its own, as it does full screen. */
  hidesHeader?: boolean
  className?: string
  children: ReactNode
}

/** The frame that all guides share: title, actions and errors. */
export function GuideFrame(props: GuideFrameProps) {
  const { frame, title, controls, titleAs, actions, saveError, hidesHeader = false, className, children } = props
  const { actions: hostActions, selected } = useBlockActions()
  useKindFullScreenTitle(title)
  return (
    <div
      data-block-frame={frame}
      data-selected={selected ? '' : undefined}
      className={cn(
        'flex w-full min-w-0 flex-col gap-3',
        selected && 'rounded-lg outline-2 outline-primary outline-offset-4',
        className,
      )}
    >
      {!hidesHeader && (
        <BlockHeaderRow
          title={<GuideTitle title={title} controls={controls} />}
          titleAs={titleAs}
          actions={
            <>
              {saveError && (
                <span title={saveError} className="inline-flex items-center px-1 text-warning-ink">
                  <CloudOffGlyph className="orvek-line-icon" aria-label="Not saved" aria-hidden={false} role="img" />
                </span>
              )}
              {actions}
            </>
          }
          hostActions={hostActions}
          fullScreen={<KindFullScreenButton />}
        />
      )}
      {children}
    </div>
  )
}

export const GuideTitle = ({ title, controls }: Pick<GuideFrameProps, 'title' | 'controls'>) => (
  <InlineControlField controls={controls} fieldKey="title" value={title}>
    {title}
  </InlineControlField>
)

interface HeadingProps {
  icon?: ReactNode
  children: ReactNode
  /** Stands at the end of the line. */
  end?: ReactNode
}

export const GuideHeading = ({ icon, children, end }: HeadingProps) => (
  <div className="flex min-w-0 flex-wrap items-center gap-2">
    <h2 className="flex min-w-0 items-center gap-2 font-semibold text-callout [&_svg]:size-4 [&_svg]:shrink-0 [&_svg]:text-muted-foreground">
      {icon}
      {children}
    </h2>
    {end && <div className="ms-auto flex items-center gap-2">{end}</div>}
  </div>
)

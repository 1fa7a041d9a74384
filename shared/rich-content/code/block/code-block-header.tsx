import { cn } from '@quendal/design-system/cn'
import { CheckGlyph, ChevronDownGlyph, ChevronUpGlyph, CopyGlyph, EyeGlyph, PencilGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen'
import { BlockHeaderRowBase } from '@quendal/rich-content/blocks/header/block-header-row'
import type { MouseEvent, ReactNode } from 'react'
import { LanguageLabel } from '../languages/language-label'
import { CodeMenu } from './code-menu'
import { HeaderIconButton } from './header-icon-button'
import { OwnPresses } from './own-presses'
import type { BlockView } from './use-block-view'

/** Presses on these are not meant for the header around them. */
const OWN_PRESS = 'button, a, [role="menuitem"], [data-kind-full-screen-button]'

interface CodeBlockHeaderProps {
  language: string
  /** Of the fence. */
  title: string | undefined
  leftSlot: ReactNode
  hostActions: ReactNode
  view: BlockView
  isPhone: boolean
  allowEdit: boolean
  copied: boolean
  onCopy(): void
  menuItems: readonly MenuItem[]
}

export function CodeBlockHeader(props: CodeBlockHeaderProps) {
  const { language, title, leftSlot, hostActions, view, isPhone, allowEdit, copied, onCopy, menuItems } = props
  const { lineCount, canFold, isFolded, isEditing } = view
  const foldByPress = ({ target }: MouseEvent) => {
    if (!(target as Element).closest(OWN_PRESS)) view.toggleFold()
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: A larger place to press for what the fold button does.
    // biome-ignore lint/a11y/useKeyWithClickEvents: The keyboard has that button.
    <div onClick={foldByPress} className={cn('px-3 py-1', canFold && 'cursor-pointer hover:bg-muted/50')}>
      <BlockHeaderRowBase
        // With switches beside it the title is long, and the buttons move below it in a narrow place.
        shortTitle={!leftSlot}
        titleClassName={leftSlot ? 'flex-wrap gap-y-1' : undefined}
        title={
          <>
            {language.trim() === '' && <WindowDots />}
            <LanguageLabel language={language} isMobile={isPhone} typeLabel />
            {title && (
              <span title={title} className="max-w-[40ch] truncate text-footnote text-muted-foreground">
                {title}
              </span>
            )}
            {leftSlot && <OwnPresses>{leftSlot}</OwnPresses>}
          </>
        }
        subtitle={!isPhone && `${lineCount} ${lineCount === 1 ? 'line' : 'lines'}`}
        actions={
          <>
            {!isPhone && (
              <HeaderIconButton
                label={foldLabelOf(view)}
                icon={isFolded ? <ChevronDownGlyph /> : <ChevronUpGlyph />}
                disabled={!canFold}
                onClick={view.toggleFold}
              />
            )}
            <HeaderIconButton
              label={copied ? 'Copied!' : 'Copy code'}
              icon={copied ? <CheckGlyph /> : <CopyGlyph />}
              onClick={onCopy}
            />
            {allowEdit && (
              <HeaderIconButton
                label={isEditing ? 'Exit edit mode' : 'Edit code'}
                icon={isEditing ? <EyeGlyph /> : <PencilGlyph />}
                onClick={view.toggleEditing}
              />
            )}
            <CodeMenu label="More actions" items={menuItems} />
          </>
        }
        hostActions={hostActions && <OwnPresses>{hostActions}</OwnPresses>}
        fullScreen={<KindFullScreenButton />}
      />
    </div>
  )
}

function foldLabelOf({ hasFewLines, isEditing, isFolded }: BlockView): string {
  if (hasFewLines) return 'Too few lines to collapse'
  if (isEditing) return 'Cannot collapse in edit mode'
  return isFolded ? 'Expand code' : 'Collapse code'
}

const DOTS = ['bg-destructive', 'bg-warning', 'bg-success'] as const

/** Stand for a language that nobody has named. */
function WindowDots() {
  return (
    <span aria-hidden className="inline-flex gap-1">
      {DOTS.map((tint) => (
        <span key={tint} className={cn('size-2.5 rounded-full opacity-70', tint)} />
      ))}
    </span>
  )
}

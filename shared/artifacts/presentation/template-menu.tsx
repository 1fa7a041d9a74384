import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { CheckGlyph, PaletteGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'
import { DECK_THEME_PRESETS, deckPalette } from './deck-theme'
import { gradient } from './slide-look'

interface TemplateMenuProps {
  /** The template that the deck is drawn in. */
  selected: string | undefined
  /** The person has chosen a template. */
  isChosen: boolean
  /** Called with nothing to go back to the deck's own theme. */
  onChoose(key: string | undefined): void
  primary: string
}

export function TemplateMenu({ selected, isChosen, onChoose, primary }: TemplateMenuProps) {
  const name = ownValue(DECK_THEME_PRESETS, selected)?.name
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button
          variant="outline"
          aria-label={['Theme / template', name].filter(Boolean).join(': ')}
          title="Theme / template"
          icon={<PaletteGlyph className="text-(--deck-theme-color) dark:text-inherit" />}
          style={{ '--deck-theme-color': primary } as CSSProperties}
        >
          <span className="max-sm:hidden">{name ?? 'Theme'}</span>
        </Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="end" className="max-h-80 w-72 overflow-y-auto">
        <DropdownMenuLabel>Template</DropdownMenuLabel>
        {Object.entries(DECK_THEME_PRESETS).map(([key, { name: label, description, theme }]) => {
          const colors = deckPalette(theme)
          return (
            <DropdownMenuItem key={key} current={key === selected} onSelect={() => onChoose(key)}>
              <span
                aria-hidden
                className="size-5 shrink-0 rounded-full"
                style={{ backgroundImage: gradient(135, colors.primary, colors.accent) }}
              />
              <span className="min-w-0 flex-1">
                <span className="block">{label}</span>
                <span className="block truncate text-footnote text-muted-foreground" title={description}>
                  {description}
                </span>
              </span>
              {key === selected && <CheckGlyph className="orvek-line-icon" />}
            </DropdownMenuItem>
          )
        })}
        {isChosen && (
          <>
            <DropdownMenuSeparator />
            <DropdownMenuItem onSelect={() => onChoose(undefined)}>Reset to deck's theme</DropdownMenuItem>
          </>
        )}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

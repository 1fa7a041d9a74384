import { type GlyphProps, ZapGlyph } from '../glyphs'
import type { IconComponent } from '../icon-component'
import { GATED_ICON_SET } from '../idle-gate'
import { createIconResolver } from '../resolver'

/** The set's icon from our own copy of it, so that it needs nothing loaded. */
function FallbackZap({ size = 24, color = 'currentColor', className, ...props }: GlyphProps) {
  return <ZapGlyph size={size} stroke={color} className={className ? `glyph ${className}` : 'glyph'} {...props} />
}

/** As a fallback, it holds the place of an icon that is still loading, and of one that the set lacks. */
export const NO_ICON = 'NoIcon'

const staticMap: Record<string, IconComponent> = {
  [NO_ICON]: ({ size = 24, className }) => <svg aria-hidden="true" width={size} height={size} className={className} />,
}

export const { IconResolver, DynamicIcon, loadIcons } = createIconResolver({
  staticMap,
  fallbackZap: FallbackZap,
  ...GATED_ICON_SET,
})

/** These names are drawn at once from now on. One that is there already is replaced. */
export function registerStaticIcons(icons: Readonly<Record<string, IconComponent>>): void {
  Object.assign(staticMap, icons)
}

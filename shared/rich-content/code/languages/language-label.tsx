import { cn } from '@quendal/design-system/cn'
import { BLOCK_TYPE_LABEL_ATTR } from '@quendal/rich-content/blocks/header/type-label'
import { languageInfo } from './language-info'

interface LanguageLabelProps {
  language?: string
  className?: string
  /** In pixels. */
  iconSize?: number
  isMobile?: boolean
  /** Makes the name the type label of its block. */
  typeLabel?: boolean
}

const GLYPH_SIZE = 18
const PHONE_GLYPH_SIZE = 14

/** A language's mark and name. */
export function LanguageLabel({ language = 'code', className, iconSize, isMobile, typeLabel }: LanguageLabelProps) {
  const { name, Glyph, tint, isDrawn } = languageInfo(language)
  const size = isMobile ? PHONE_GLYPH_SIZE : (iconSize ?? GLYPH_SIZE)
  return (
    <span className={cn('inline-flex min-w-0 items-center gap-1.5', className)}>
      <Glyph size={isDrawn ? undefined : size} className={cn('shrink-0', tint)} />
      <span
        {...(typeLabel && { [BLOCK_TYPE_LABEL_ATTR]: '' })}
        className="truncate whitespace-nowrap font-mono text-footnote"
      >
        {name}
      </span>
    </span>
  )
}

import { cn } from '@quendal/design-system/cn'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { CopyButtons } from '@quendal/rich-content/blocks/app-bindings/kinds'
import { useState } from 'react'

/** A long text may have its corner far above, and what has the keyboard must be seen. */
const focusFirstButton = (corner: HTMLElement | null) => corner?.querySelector('button')?.focus()

/** The page's copy controls at a text's corner, for whoever points at the text or comes with the keyboard. */
export function CopyCorner({ content, isHovered }: { readonly content: string; readonly isHovered: boolean }) {
  const [reached, setReached] = useState<'by-keyboard' | 'by-press'>()
  const hasControls = useHasAppBinding('CopyButtons')
  if (!hasControls) return null
  if (!isHovered && !reached) {
    // Long chats hold many texts, so the controls themselves come only when they are wanted.
    return (
      <button type="button" className="sr-only print:hidden" onFocus={() => setReached('by-keyboard')}>
        Copy or export
      </button>
    )
  }
  return (
    // As high as the text, so that the controls stay in reach while one reads down. A text that begins with a block has
    // the block's own buttons in this corner, and they go before.
    <div className="pointer-events-none absolute inset-y-0 end-0 z-1 [:has(>:first-child_[data-block-header])>&]:top-10 print:hidden">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only watches the buttons in it. */}
      <div
        ref={reached === 'by-keyboard' ? focusFirstButton : undefined}
        // The controls stay once they were used. An open menu takes the pointer off the text, and would vanish with its
        // button.
        onFocus={() => setReached((before) => before ?? 'by-press')}
        className={cn(
          'pointer-events-auto sticky top-2 rounded-md bg-background',
          !isHovered && 'opacity-0 focus-within:opacity-100 has-data-[state=open]:opacity-100',
        )}
      >
        <CopyButtons label="Content" human={content} contentFlavor="markdown" stripThinking size="sm" />
      </div>
    </div>
  )
}

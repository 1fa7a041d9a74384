import { Button } from '@quendal/design-system/control-button'
import { CopyGlyph } from '@quendal/icons/glyphs'
import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { useUnifiedBlocks, useWakeSwap } from '@quendal/rich-content/contexts'
import { type PointerEvent, useEffect, useState } from 'react'
import { prefetchCopyBody } from './copy-body'
import { type CopyMenuButtonProps, copyButtonLook, type WokenBy } from './copy-button-look'
import { copyContent } from './copy-content'
import { copyFlavorLabel, defaultCopyFlavor } from './copy-flavor'
import { useHoldGesture } from './use-hold-gesture'

const loadMenu = () => loadWithRecovery(async () => (await import('./copy-menu-popover')).CopyMenuPopover)

/** Copies in the person's own way. For whoever comes near, a menu of all ways takes its place. */
export function CopyMenuButton(props: CopyMenuButtonProps) {
  const { label = 'content', size = 'sm', ink, preserveSelection, disabled, className, trigger } = props
  const isUnified = useUnifiedBlocks()
  const [wake, setWake] = useState<{ readonly by: WokenBy }>()
  const { body: Menu, holdProps } = useWakeSwap(loadMenu, wake)
  const { handlers, takeClick } = useHoldGesture(() => setWake({ by: 'hold' }), isUnified)
  useEffect(() => prefetchCopyBody(), [])
  const [hasFocus, setHasFocus] = useState(false)
  if (Menu) return <Menu {...props} wokenBy={wake?.by} takesFocus={hasFocus} />

  const approach = (by: WokenBy) => {
    prefetchCopyBody('now')
    setWake((woken) => woken ?? { by })
  }
  async function press() {
    const kind = takeClick()
    if (kind === 'held') return
    const copied = await copyContent(props, defaultCopyFlavor())
    // The menu shows that something was copied, and so comes only after a copy that worked.
    if (copied && kind === 'click') setWake({ by: 'click' })
  }
  if (trigger) return trigger({ onClick: () => void press(), 'data-content-copy': '' })

  const name = copyFlavorLabel(`Copy ${label}`)
  return (
    <Button
      {...copyButtonLook(size, ink)}
      {...handlers}
      icon={<CopyGlyph />}
      aria-label={name}
      title={name}
      disabled={disabled}
      className={className}
      data-content-copy=""
      data-orvek-button=""
      onMouseDown={(event) => preserveSelection && event.preventDefault()}
      onPointerEnter={({ pointerType }: PointerEvent) => {
        if (pointerType !== 'touch' || !isUnified) approach('hover')
      }}
      onPointerDown={() => {
        prefetchCopyBody('now')
        holdProps.onPointerDown()
      }}
      onKeyDown={holdProps.onKeyDown}
      onFocus={() => {
        setHasFocus(true)
        approach('focus')
      }}
      onBlur={() => setHasFocus(false)}
      onClick={() => void press()}
    />
  )
}

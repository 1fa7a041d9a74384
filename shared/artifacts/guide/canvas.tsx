/*
 * Connects a guide to the canvas of the surrounding application. The hook joins the guide's place
 * and content into one open action, and the menu row and the button both take its result, so they
 * agree on when the canvas is available and why it may be disabled.
 */
import { IconButton, type IconButtonProps } from '@quendal/design-system/icon-button'
import { ExternalLinkGlyph } from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { openInCanvasInertProps, useOpenInCanvas } from '@quendal/rich-content/canvas'
import type { ArtifactPlace } from './place'

interface Opened {
  readonly blockType: string
  readonly title: string
  readonly data: unknown
}

/** Opens the artifact in the canvas of the application around. */
export function useGuideCanvas(place: ArtifactPlace, opened: Opened) {
  const canvas = useOpenInCanvas()
  // The canvas knows the block's index as artifactIndex, so it is taken out of the place and
  // passed under that name.
  const { blockIndex, ...rest } = place
  return { ...canvas, open: () => canvas.openInCanvas({ ...rest, ...opened, artifactIndex: blockIndex }) }
}

type GuideCanvas = ReturnType<typeof useGuideCanvas>

/**
 * Without a canvas the row is hidden. With a reason against opening it stays in the menu,
 * disabled, and the reason is its description.
 */
export const canvasRow = ({ available, disabledReason, open }: GuideCanvas, icon: MenuItem['icon']): MenuItem => ({
  key: 'canvas',
  label: 'Open Canvas',
  icon,
  hidden: !available,
  showToast: false,
  action: open,
  ...(disabledReason && { disabled: true, description: disabledReason }),
})

interface CanvasButtonProps extends Partial<Pick<IconButtonProps, 'icon'>> {
  canvas: GuideCanvas
  label?: string
}

export function CanvasButton({ canvas, label = 'Open Canvas', icon = ExternalLinkGlyph }: CanvasButtonProps) {
  if (!canvas.available) return null
  return (
    <IconButton
      icon={icon}
      aria-label={label}
      tooltip={canvas.disabledReason ?? label}
      onClick={canvas.open}
      {...openInCanvasInertProps(canvas)}
    />
  )
}

import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, isFiniteNumber, stringOrEmpty } from '@quendal/kit/unknown-value'
import type { Size } from '@quendal/rich-content/canvas'

/** The unit is a tenth of the width of the presets. */
interface SlideSize extends Size {
  readonly preset: string
}

const PRESET_HEIGHTS = { '16:9': 5.625, '16:10': 6.25, '4:3': 7.5 }
const PRESET_WIDTH = 10
const LARGEST = 56

/** Every slide is laid out at this height, and then scaled to its place. */
const STAGE_HEIGHT = 540

/** A smaller slide can't be read any more. */
const LEAST_SCALE = 0.75
/** It grows with the text size of the page, and the texts of the slide with it. */
export const LEAST_SLIDE_HEIGHT = `${(STAGE_HEIGHT * LEAST_SCALE) / 16}rem`

const isLength = (value: unknown): value is number => isFiniteNumber(value) && value >= 1 && value <= LARGEST
const toThousandths = (length: number) => Math.round(length * 1000) / 1000

export function resolveSlideSize(size: unknown): SlideSize {
  const name = stringOrEmpty(fieldOf(size, 'preset'))
  const height = ownValue(PRESET_HEIGHTS, name)
  if (height !== undefined) return { preset: name, width: PRESET_WIDTH, height }
  const [ownWidth, ownHeight] = [fieldOf(size, 'width'), fieldOf(size, 'height')]
  if (isLength(ownWidth) && isLength(ownHeight)) {
    return { preset: 'custom', width: toThousandths(ownWidth), height: toThousandths(ownHeight) }
  }
  return { preset: '16:9', width: PRESET_WIDTH, height: PRESET_HEIGHTS['16:9'] }
}

/** In pixels. */
export function slideStageSize(size: unknown): Size {
  const { width, height } = resolveSlideSize(size)
  return { width: Math.round((STAGE_HEIGHT * width) / height), height: STAGE_HEIGHT }
}

/**
 * The stage for such a box. In a narrow one it is narrower, so that its texts can still be read. `textScale` is 1 at the
 * usual text size of a page.
 */
export function readableStage({ width, height }: Size, box: Size, textScale = 1): Size {
  const scale = Math.min(LEAST_SCALE * textScale, box.height / height)
  return { width: Math.round(Math.min(width, box.width / scale)), height }
}

export function slideAspectRatio(size: unknown): string {
  const { width, height } = resolveSlideSize(size)
  return `${width} / ${height}`
}

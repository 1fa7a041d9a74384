import type { PictureSize } from '@quendal/kit/picture-header'

/**
 * The wanted scale, or the largest at which a canvas has no more pixels than these. Each takes four bytes, and whoever wrote
 * a text may have asked for billions.
 */
export const canvasScale = ({ width, height }: PictureSize, wanted: number, mostPixels: number): number =>
  Math.min(wanted, Math.sqrt(mostPixels / (width * height)))

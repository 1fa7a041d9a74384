import { isPlainRecord } from '@quendal/kit/unknown-value'
import { hasOnly } from './requests'

/** In CSS pixels of the framed page's viewport. */
export interface HoleBox {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** Where a hole lies. */
export interface HoleView {
  readonly rect: HoleBox
  /** The part that can be seen; all of it when absent. */
  readonly clip?: HoleBox
  /** What covers that part, each box cut to it. */
  readonly occluders?: readonly HoleBox[]
}

const FARTHEST = 1_000_000
const MOST_OCCLUDERS = 25

const isWithin = (value: unknown, least: number): boolean =>
  typeof value === 'number' && value >= least && value <= FARTHEST

const isBox = (value: unknown): value is HoleBox =>
  isPlainRecord(value) &&
  hasOnly(value, ['x', 'y', 'width', 'height']) &&
  isWithin(value.x, -FARTHEST) &&
  isWithin(value.y, -FARTHEST) &&
  isWithin(value.width, 0) &&
  isWithin(value.height, 0)

export const isHoleView = (value: unknown): value is HoleView =>
  isPlainRecord(value) &&
  hasOnly(value, ['rect'], ['clip', 'occluders']) &&
  isBox(value.rect) &&
  (value.clip === undefined || isBox(value.clip)) &&
  (value.occluders === undefined ||
    (Array.isArray(value.occluders) && value.occluders.length <= MOST_OCCLUDERS && value.occluders.every(isBox)))

import { readSessionKnob, type SessionKnob } from '@quendal/auth/session-knob'
import { sharedContext } from '@quendal/kit/shared-context'

const RENDER_BLOCK_MAX_PER_FRAME_KNOB: SessionKnob = {
  feature: 'custom',
  key: 'render_block_hole_max_per_frame',
}
const RENDER_BLOCK_MAX_DEPTH_KNOB: SessionKnob = { feature: 'custom', key: 'render_block_hole_max_depth' }
const RENDER_BLOCK_MAX_PER_FRAME_DEFAULT = 24
const RENDER_BLOCK_MAX_DEPTH_DEFAULT = 4

function limitOf(knob: SessionKnob, fallback: number): number {
  const value = readSessionKnob(knob)
  return typeof value === 'number' && Number.isInteger(value) && value > 0 ? value : fallback
}

export const renderBlockMaxPerFrame = (): number =>
  limitOf(RENDER_BLOCK_MAX_PER_FRAME_KNOB, RENDER_BLOCK_MAX_PER_FRAME_DEFAULT)
export const renderBlockMaxDepth = (): number => limitOf(RENDER_BLOCK_MAX_DEPTH_KNOB, RENDER_BLOCK_MAX_DEPTH_DEFAULT)

/** In how many holes the drawing around lies. */
export const RenderBlockDepthContext = sharedContext('@quendal/rich-content/render-block-depth', 0)

import { SKELETON_FILL } from '@quendal/design-system/loaders/skeleton-tone'

/** The look of a place whose block isn't shown yet. It says so once that takes longer than people notice. */
export const HELD_PLACE = `my-3 min-h-12 rounded-lg ${SKELETON_FILL} transition-opacity delay-300 duration-200 motion-reduce:duration-0 starting:opacity-0`

/** The look of a place whose block isn't shown yet. It says so once that takes longer than people notice. */
export const HELD_PLACE =
  'my-3 min-h-12 rounded-lg bg-primary/15 transition-opacity delay-300 duration-200 motion-reduce:duration-0 starting:opacity-0'

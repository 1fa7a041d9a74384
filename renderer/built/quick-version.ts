/** Of an app that the compiled version can't draw, or must not. */
export const OPENS_IN_QUICK_VERSION =
  'This app opens in the quick version for now. Choose File, then Open the Quick Version.'

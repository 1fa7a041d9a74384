/** Marks the element around a component applet. */
export const APPLET_ROOT_ATTRIBUTE = 'data-applet-root'

/** Without a weight of its own, so that a class wins in an applet where it wins elsewhere. */
export const APPLET_ROOT = `:where([${APPLET_ROOT_ATTRIBUTE}])`

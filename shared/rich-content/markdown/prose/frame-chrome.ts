/**
 * The classes of controls that lie over what is read: they show when it is approached, and always where nothing can
 * hover.
 */
export const FRAME_CHROME =
  'absolute top-1 right-1 z-1 flex opacity-0 transition-opacity duration-100 motion-reduce:transition-none [:hover>&]:opacity-100 [:focus-within>&]:opacity-100 pointer-coarse:opacity-100 print:hidden'

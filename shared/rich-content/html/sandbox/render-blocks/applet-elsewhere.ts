/** Marks an applet of another organization than that of the applet around it, whose author need not belong there. */
export const APPLET_ELSEWHERE = 'data-applet-elsewhere'

/** Marks what lies in another organization than the applet around it, whose author need not belong there. */
export const APPLET_ELSEWHERE = 'data-applet-elsewhere'

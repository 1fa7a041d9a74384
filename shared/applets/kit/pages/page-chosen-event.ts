/** Goes out from the document when the person chooses another page of the applet. What they had half written goes with the last one. */
export const PAGE_CHOSEN_EVENT = 'orvek-page-chosen'

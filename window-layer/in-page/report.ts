import { type PageReport, WORLD } from '../wire/in-page'

declare const webkit: { messageHandlers: Record<typeof WORLD, { postMessage(text: string): Promise<void> }> }

/** Ends when the host has taken it. */
export const report = (what: PageReport) => webkit.messageHandlers[WORLD].postMessage(JSON.stringify(what))

import { createStore } from '@quendal/kit/listeners'

/** True while the page shows something older than the network's, or the engine knows of no network. */
export const offlineFlag = createStore(false, 'A reader of the offline flag threw')

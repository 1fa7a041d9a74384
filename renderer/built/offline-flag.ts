import { createStore } from '@quendal/kit/listeners'

/** True while the page shows something older than the network's, or the engine knows of no network. */
export const offlineFlag = createStore(false, 'A reader of the offline flag threw')

/** True when an earlier page was closed before the person's latest changes were stored. What is shown offline is older then. */
export const lacksChanges = createStore(false, 'A reader of what is missing offline threw')

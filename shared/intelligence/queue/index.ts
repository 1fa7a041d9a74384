export {
  createInboxClient,
  type InboxClient,
  type InboxClientOptions,
  type LocalInboxLine,
  type Posted,
  type PostOptions,
  type Withdrawn,
} from './inbox'
export { type Delivery, type InboxLine, waitingLines } from './inbox-lines'
export { interruptThenSend, type QueueBackend, type QueueDeps, type QueuedSend, startQueued } from './start-queued'

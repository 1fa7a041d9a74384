export { organizationBoundTransport, transportForOrganization } from './for-organization'
export { type InputChoice, type MandateInputChoices, mandateInputChoices } from './input-choices'
export {
  type CancelOptions,
  cancelAhead,
  cancelRun,
  continueConversation,
  resumeConversation,
  retryRunNow,
  startAgentRun,
  startMandateRun,
  startManualRun,
  type TurnRequest,
  withdrawTurn,
} from './runs'
export {
  eventUserMessage,
  isOfService,
  isResumeConflict,
  type LiveStreamUnavailable,
  readLiveStreamUnavailable,
  readServerCode,
  readServerMessage,
  readServerUserMessage,
} from './server-words'

export { FollowUp } from './follow-up'
export { Opener } from './opener'
export { Questions } from './questions'
export { Removal } from './removal'

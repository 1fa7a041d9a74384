export { FollowUp } from './follow-up'
export { Opener } from './opener'
export { Removal } from './removal'

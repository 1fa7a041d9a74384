export { type IdleSchedulerState, registerIdleTask } from './scheduler'

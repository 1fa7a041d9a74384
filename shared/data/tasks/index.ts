export { withoutUndefined } from '@quendal/kit/without-undefined'
export { isTaskAction, newOpId, TASK_ACTIONS, type TaskAction } from './actions'
export { createTask, type NewTask, provenanceOf, type TaskCreation } from './create-task'
export {
  ACTIONS_UNREACHABLE,
  type ActionOutcome,
  type ActionRunner,
  actionRunnerOf,
  projectOrganizationOf,
  type TaskHost,
  taskOrganizationOf,
  unreachableLineOf,
} from './host'

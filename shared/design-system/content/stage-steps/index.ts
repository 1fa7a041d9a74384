export { type Stage, StageSteps, type StageStepsProps } from './stage-steps'
export {
  STEPS_GO_CLASS,
  STEPS_TEXT_CLASS,
  Steps,
  StepsCount,
  type StepsCountProps,
  StepsGrow,
  StepsHead,
  StepsItem,
  StepsList,
  StepsMark,
  type StepsMarkProps,
  StepsName,
  StepsStatus,
} from './step-parts'
export { stageStates, stepsBarPercent, stepsCountWords } from './step-words'

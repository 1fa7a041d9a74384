export { type NestedStep, NestedStepList, type NestedStepListProps } from './nested-step-list'
export { type Step, type StepPill, StepPlan, type StepPlanProps } from './step-plan'

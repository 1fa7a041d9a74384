/*
 * Shows progress in three forms: a bar of stages, a composed list of steps, and a checklist with
 * meters. Only the first bar is live, as it reads its stage from state and writes the selected one
 * back. The others get fixed values that cover a finished run, a stacked layout, more stages than
 * may be visible, and very long names.
 */
import { Checklist, ChecklistItem, ChecklistMeter } from '@quendal/design-system/checklist'
import { Button } from '@quendal/design-system/control-button'
import {
  StageSteps,
  Steps,
  StepsCount,
  StepsGrow,
  StepsHead,
  StepsItem,
  StepsList,
  StepsMark,
  StepsName,
  StepsStatus,
} from '@quendal/design-system/stage-steps'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME } from '../../samples'

export const title = 'Steps and checklists'

/**
 * Uses each label as its own id, so the labels within one call have to differ. stages('Jan',
 * 'Feb') gives two entries, the first with id and label both 'Jan'.
 */
const stages = (...labels: string[]) => labels.map((label) => ({ id: label, label }))
const ORDER = stages('Ordered', 'Packed', 'On its way', 'Delivered')
/**
 * Ten entries against a maxVisible of 7 below, so that the bar has more stages than it may show. A
 * list of seven or fewer would no longer exercise that case.
 */
const MONTHS = stages('Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct')

export default function StepsSection() {
  // Stages count from zero, so the bar opens on 'Packed'. The setter is passed straight in as
  // onStepSelect, which means the index it receives becomes the next current stage. The fixed bars
  // follow the same count: 5 is 'Jun' among the months, and 3 is 'Delivered', the last stage,
  // shown with complete set.
  const [stage, setStage] = useState(1)
  return (
    <>
      <Example title="Stages" className="grid grid-cols-1 gap-4">
        <StageSteps steps={ORDER} current={stage} onStepSelect={setStage} aria-label="Order" />
        <StageSteps steps={MONTHS} current={5} maxVisible={7} aria-label="Year" />
        <StageSteps steps={MONTHS} current={5} maxVisible={7} labels="current" aria-label="Year, short" />
        <StageSteps steps={ORDER} current={3} complete aria-label="Done" />
        <StageSteps steps={ORDER} current={2} layout="stacked" aria-label="Stacked" />
        <StageSteps steps={stages(LONG_NAME, 'Then')} current={0} aria-label="Long" />
      </Example>
      <Example title="Steps">
        <Steps className="w-full max-w-md">
          <StepsHead>
            <StepsGrow>
              <StepsName>Set up your organization</StepsName>
            </StepsGrow>
            <StepsCount done={1} total={3} />
          </StepsHead>
          <StepsList>
            <StepsItem>
              <StepsMark state="done" />
              <StepsName>Give it a name</StepsName>
            </StepsItem>
            <StepsItem>
              <StepsMark state="current">2</StepsMark>
              <StepsGrow>
                <StepsName>Ask your people in</StepsName>
              </StepsGrow>
              <StepsStatus>2 have come</StepsStatus>
            </StepsItem>
            <StepsItem>
              <StepsMark state="open" dashed>
                3
              </StepsMark>
              <StepsName>{LONG_NAME.slice(0, 90)}</StepsName>
            </StepsItem>
          </StepsList>
          <StepsCount done={3} total={3} complete />
        </Steps>
      </Example>
      <Example title="A checklist" className="grid max-w-xl grid-cols-1 gap-4">
        <ChecklistMeter label="Ready to publish" met={2} total={5} />
        <ChecklistMeter label={LONG_NAME} met={7} total={5} tone="primary" />
        <Checklist>
          <ChecklistItem state="done" title="A name" line="Harbor Portal" />
          <ChecklistItem state="open" title="An icon" line="People find it by its icon" end={<Button>Choose</Button>} />
          <ChecklistItem state="unknown" title={LONG_NAME} line={LONG_NAME} end="Checked soon" />
        </Checklist>
      </Example>
    </>
  )
}

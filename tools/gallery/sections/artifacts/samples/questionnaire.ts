/*
 * One form written as Markdown, in which a `## Q` heading opens each question.
 */
import type { ArtifactSample } from '../sample'

/**
 * Seven questions, each with a different `Type:`. Only the first three list options; the slider
 * has its range on the type's own line, and Q6 has a hint before it.
 */
const content = `# Before we sail

Ten minutes now save an hour on the quay.

## Q1: What do you know of sailing?
Type: Radio (with other)
- Nothing yet
- I have been along
- I have had the helm

## Q2: What do you bring?
Type: Checkbox
- Boots
- A life jacket
- A sleeping bag

## Q3: Where do you come aboard?
Type: Dropdown
- Northwind quay
- The old ferry

## Q4: How seasick do you get?
Type: Slider Range: 1 (never) - 5 (always)

## Q5: Do you eat fish?
Type: Toggle

## Q6: Whom do we call if something happens?
A name and a number.
Type: Input

## Q7: What else should we know?
Type: Text area
`

const questionnaire: ArtifactSample = { title: 'Questionnaire', type: 'questionnaire', content }

export default questionnaire

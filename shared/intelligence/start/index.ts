// Everything that starts or adopts runs. The engine loads it when it is first asked to.
export { applyWarnedOutput, warnedResolutionOf } from '../outcome/warned-output'
export { createAdoptWorkflow } from '../workflow/start'
export { type AdoptedRun, type AdoptRequest, createAdopt } from './adopt'
export { responseFormatOfOutputSchema } from './manual'
export { createDryRun, createStart } from './router'
export { handleHostOf } from './turn'

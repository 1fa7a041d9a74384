/*
 * Times a menu of ten providers that each wait 50 ms against one such wait, so that asking them
 * one after the other would show as about 10× instead of 1×.
 */
import { benchmark, ratio, timeOf } from '@quendal/testing/benchmark'
import { createActionContext, createActionRegistry } from '.'

benchmark('A menu of ten providers that take equally long', async (row) => {
  const answerSlowly = () => new Promise<[]>((resolve) => setTimeout(() => resolve([]), 50))
  const registry = createActionRegistry({ ports: { diagnostics: { capture: console.error } } })
  for (const id of 'abcdefghij') registry.register({ id, actions: answerSlowly })
  const all = await timeOf(() => registry.resolve(createActionContext()))
  row('its time against that of one provider', ratio(all, await timeOf(answerSlowly)), '1×')
})

/*
 * Shows how a button behaves for the ways in which a press can end: fulfilled, rejected, thrown at
 * once, answered with a refusal, or called off. The handlers that take time return their promise,
 * which gives the button something to follow. Questions and refusals are reported separately,
 * through functions of the press module.
 */
import { Button } from '@quendal/design-system/control-button'
import { countDeclined, questionClosed, questionOpened } from '@quendal/design-system/press'
import { AbortedError } from '@quendal/kit/net-errors'
import { toast } from '@quendal/kit/notify'
import { Example } from '../../example'
import { useSwitches } from '../../switches'

export const title = 'Presses'

const work = (ms = 700) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * Returns a handler, so calling it while drawing starts nothing; the wait and the rejection come
 * with the press.
 */
const failWith = (error: Error) => () => work().then(() => Promise.reject(error))

async function askFirst(): Promise<void> {
  questionOpened()
  // The toast has no time limit, so the question waits for one of its two buttons, and the answer
  // chooses between work and a counted refusal.
  const agreed = await new Promise((answer) =>
    toast.message('Archive this project?', {
      duration: Number.POSITIVE_INFINITY,
      action: { label: 'Archive', onClick: () => answer(true) },
      cancel: { label: 'Keep', onClick: () => answer(false) },
    }),
  )
  // Closed before the work starts, so that the work does not count as part of the question.
  questionClosed()
  // Keeping the project also resolves normally, so this call is what tells a refusal from finished
  // work.
  if (agreed) await work()
  else countDeclined()
}

/**
 * Throws even after its own toast, because a normal return would look like success.
 */
async function tellOwnFailure(): Promise<never> {
  await work()
  toast.error('The report could not be sent', { remedy: 'Check the address and try again.' })
  throw new Error('Told already.')
}

/**
 * Throws synchronously, before there is a promise to reject, unlike the handlers from `failWith`.
 */
function throwAtOnce(): never {
  throw new Error('There is nothing to save.')
}

export default function Presses() {
  const { many } = useSwitches()
  return (
    <>
      <Example title="Ends well">
        <Button onClick={() => work(0)}>At once</Button>
        <Button onClick={() => work(3000)}>After three seconds</Button>
      </Example>
      <Example title="Fails" note="Each failure is told once.">
        <Button onClick={failWith(new Error('The project is locked.'))}>Rejects</Button>
        <Button onClick={throwAtOnce}>Throws</Button>
        <Button onClick={tellOwnFailure}>Tells it itself</Button>
        <Button onClick={() => work().then(() => ({ ok: false }))}>Answers no</Button>
      </Example>
      <Example title="Is called off" note="Neither a check nor a failure.">
        <Button onClick={askFirst}>Asks first</Button>
        <Button onClick={failWith(new AbortedError())}>Is aborted</Button>
      </Example>
      {many && (
        <Example title="500 of it">
          {Array.from({ length: 500 }, (_, index) => index + 1).map((number) => (
            <Button key={number} onClick={() => work()}>
              {number}
            </Button>
          ))}
        </Example>
      )}
    </>
  )
}

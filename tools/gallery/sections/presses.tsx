/*
 * Gives PressButton one handler for each way a press can end: success, failure, or being called
 * off. The handlers differ in what they return or throw, and the button is left to show the
 * outcome. Most wait on a shared timer first, so that the time in between can be seen. With the
 * many switch on, 500 more buttons appear.
 */
import { countDeclined, questionClosed, questionOpened } from '@quendal/design-system/press'
import { AbortedError } from '@quendal/kit/net-errors'
import { toast } from '@quendal/kit/notify'
import { Example } from '../example'
import { PressButton } from '../press-button'
import { useSwitches } from '../switches'

export const title = 'Presses'

const work = (ms = 700) => new Promise((resolve) => setTimeout(resolve, ms))

/**
 * Builds a handler and does not start anything yet. On each press it waits 700 ms and then rejects
 * with the same error object, which was created during rendering.
 */
const failWith = (error: Error) => () => work().then(() => Promise.reject(error))

/**
 * Asks before working. The question is announced before the toast appears and closed as soon as
 * the answer is in, so the time spent deciding lies between these two calls and the work comes
 * after them.
 */
async function askFirst(): Promise<void> {
  questionOpened()
  // The promise is settled by the two buttons, with true or false. The endless duration matters,
  // since a toast that vanished by itself would leave the question without an answer.
  const agreed = await new Promise((answer) =>
    toast.message('Archive this project?', {
      duration: Number.POSITIVE_INFINITY,
      action: { label: 'Archive', onClick: () => answer(true) },
      cancel: { label: 'Keep', onClick: () => answer(false) },
    }),
  )
  questionClosed()
  // A refusal is no error: the function returns normally, and countDeclined is the only thing that
  // sets it apart from success.
  if (agreed) await work()
  else countDeclined()
}

/**
 * Shows its own message with a remedy, then still throws, so that the caller learns of the
 * failure.
 */
async function tellOwnFailure(): Promise<never> {
  await work()
  toast.error('The report could not be sent', { remedy: 'Check the address and try again.' })
  throw new Error('Told already.')
}

/**
 * Throws during the call itself, before any promise exists. A caller that only attached a catch to
 * the returned promise would miss it.
 */
function throwAtOnce(): never {
  throw new Error('There is nothing to save.')
}

export default function Presses() {
  const { many } = useSwitches()
  // "Answers no" fulfils its promise with ok set to false, so here the failure is in the value and
  // not in a rejection. AbortedError goes through the same helper as the locked project; only the
  // type of error differs.
  return (
    <>
      <Example title="Ends well">
        <PressButton onPress={() => work(0)}>At once</PressButton>
        <PressButton onPress={() => work(3000)}>After three seconds</PressButton>
      </Example>
      <Example title="Fails" note="Each failure is told once.">
        <PressButton onPress={failWith(new Error('The project is locked.'))}>Rejects</PressButton>
        <PressButton onPress={throwAtOnce}>Throws</PressButton>
        <PressButton onPress={tellOwnFailure}>Tells it itself</PressButton>
        <PressButton onPress={() => work().then(() => ({ ok: false }))}>Answers no</PressButton>
      </Example>
      <Example title="Is called off" note="Neither a check nor a failure.">
        <PressButton onPress={askFirst}>Asks first</PressButton>
        <PressButton onPress={failWith(new AbortedError())}>Is aborted</PressButton>
      </Example>
      {many && (
        <Example title="500 of it">
          {Array.from({ length: 500 }, (_, index) => index + 1).map((number) => (
            <PressButton key={number} onPress={() => work()}>
              {number}
            </PressButton>
          ))}
        </Example>
      )}
    </>
  )
}

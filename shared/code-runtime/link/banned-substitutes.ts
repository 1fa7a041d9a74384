import { SOURCE_GATE_LISTS } from '../source-gate/lists'

export const bannedSentence = (name: string) =>
  `This component tried to use "${name}". Components that are stored in the database run inside the signed-in page, and may not reach the network, browser storage or the code evaluator. Render what the Shape hands you in props.data, and use a Shape action for anything you need from the server.`

function substituteFor(name: string) {
  // An ordinary function, since some of these names are called with `new`.
  const refuse = function refuse(): never {
    throw new Error(bannedSentence(name))
  }
  // Storage is never called, only asked for its members.
  return name.endsWith('Storage') ? new Proxy(refuse, { get: refuse, set: refuse }) : refuse
}

/** They stand for what stored code may not reach, and throw when they are used. */
export const bannedGlobalSubstitutes: Readonly<Record<string, unknown>> = Object.fromEntries(
  [...SOURCE_GATE_LISTS.bannedGlobals, ...SOURCE_GATE_LISTS.bannedCallables].map((name) => [name, substituteFor(name)]),
)

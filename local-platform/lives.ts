/** How long things last, in seconds. A negative life makes what is issued from then on expired from the start. */
export interface Lives {
  accessToken: number
  /** The code of a signed-in link or a hand, and OAuth's authorization code. */
  signInCode: number
  mailedCode: number
  /** How soon an address may be mailed again. */
  mailGap: number
  /** How long the slow app's start page takes. */
  slowPage: number
  /** How long the agents take for a line of an answer, which is mostly a word. */
  answerLine: number
  /** How long the stream of an answer that has ended can still be joined again. */
  endedAnswer: number
  /** How long a page holds a tool call that it has claimed. Zero plays a service that knows no claims. */
  toolLease: number
  /** How long a tool call is kept for the page that started the run. */
  toolHold: number
}

export const USUAL_LIVES: Readonly<Lives> = {
  accessToken: 3600,
  signInCode: 300,
  mailedCode: 3600,
  mailGap: 0,
  slowPage: 4,
  answerLine: 0.03,
  endedAnswer: 60,
  toolLease: 30,
  toolHold: 10,
}

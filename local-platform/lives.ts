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
}

export const USUAL_LIVES: Readonly<Lives> = {
  accessToken: 3600,
  signInCode: 300,
  mailedCode: 3600,
  mailGap: 0,
  slowPage: 4,
}

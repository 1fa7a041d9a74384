/** A date or price alone. A long text in the next column of a table would else break it. */
export const isWholeFigure = (text: string): boolean =>
  /[- /]/.test(text) && /^(?=.{3,16}$)(?=.*\d)[\d.,:/+−€$£%-]+(?:[ -][\d.,:/+−€$£%-]+)*$/.test(text)

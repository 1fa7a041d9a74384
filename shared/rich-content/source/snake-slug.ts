/** Whether the text is a name such as `first_name`, which needs no rewriting to be one. */
export const isSnakeSlug = (text: string): boolean => /^[a-z\d]+(?:_[a-z\d]+)*$/.test(text)

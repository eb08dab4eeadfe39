/**
 * Letters and signs of Chinese, Japanese and Korean, which stand beside other words without a blank. By their places,
 * since their scripts also share the dot in "col·legi".
 */
export const UNSPACED = String.raw`\u1100-\u11ff\u2e80-\u9fff\uac00-\ud7ff\uf900-\ufaff\uff00-\uffef\u{20000}-\u{3ffff}`

const BEGINS_UNSPACED = new RegExp(`^[${UNSPACED}]`, 'u')
export const beginsUnspaced = (text: string) => BEGINS_UNSPACED.test(text)

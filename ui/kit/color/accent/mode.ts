export enum ColorPickerMode {
  RGB = 0,
  HSL = 1,
  HEX = 2,
}

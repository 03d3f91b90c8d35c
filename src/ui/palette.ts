/*
 * Settles the app's colours once, while the module loads: the company type from the configuration
 * picks a row of shades and a row of chart colours, each falling back on its own to row 0. The
 * shades go into `Palette` by name, beside colours that are the same for each type. Because the
 * lookup isn't repeated, the configuration must hold its company type before this module is
 * imported.
 */
import { AppConfig } from '../core/config';

/**
 * The rows below are taken apart by position, and all five are strings, so two colours in the
 * wrong order would pass the type check.
 */
type Shades = [statusbar: string, nadvar: string, main: string, secondary: string, active: string];

const SHADES: Record<number, Shades> = {
  0: ['#0069c0', '#2196F3', '#249CFF', '#6ec6ff', 'darkblue'],
  1: ['#153257', '#1B3459', '#144078', '#2196F3', 'darkblue'],
  3: ['#00675b', '#009688', '#00A393', '#52c7b8', 'darkolivegreen'],
  5: ['#230027', '#46024f', '#74337c', '#624480', 'darkviolet'],
  7: ['#ba000d', '#F44336', '#DB3C30', '#ff7961', 'darkred'],
  10: ['#c79100', '#FFC107', '#E6AE07', '#fff350', 'darkorange'],
  11: ['#000006', '#1a1b2f', '#20223B', '#008b8b', 'darkcyan'],
  12: ['#002984', '#3F51B5', '#4457C2', '#757de8', 'darkblue'],
  16: ['#005676', '#006D97', '#0097D0', '#04BAFF', 'darkblue'],
};

/**
 * Seven steps to a row. Type 16 has shades above but no row here, so it is drawn in its own blues
 * with the charts of type 0.
 */
const CHARTS: Record<number, string[]> = {
  0: ['#2196f3', '#267bc6', '#27619b', '#234972', '#1d324b', '#141c28', '#000000'],
  1: ['#1B3459', '#395970', '#567C87', '#749C9D', '#93B4AF', '#B1C9C1', '#D0DFD7'],
  3: ['#009688', '#22A681', '#44B67F', '#66C584', '#88D390', '#AAE0AA', '#D1EDCC'],
  5: ['#46024F', '#532368', '#624480', '#624480', '#8C88AF', '#AAAAC7', '#CCCFDD'],
  7: ['#f44336', '#c83a2e', '#9d3226', '#75281f', '#4e1e17', '#2b140e', '#000000'],
  10: ['#ffc107', '#d09e14', '#a37c17', '#795c17', '#503d14', '#2b210f', '#000000'],
  11: ['#1a1b2f', '#3b3b4d', '#5e5e6e', '#848390', '#ababb4', '#d4d4d9', 'white'],
  12: ['#3f51b5', '#374494', '#2f3775', '#272a57', '#1d1e3b', '#141320', '#000000'],
};

/**
 * Row 0 has to stay: for a type without a row, such as 2, there would be nothing to take apart and
 * the import would throw.
 */
const [statusbar, nadvar, main, secondary, active] = SHADES[AppConfig.COMPANY_TYPE_ID] ?? SHADES[0];

export const Palette = {
  statusbar,
  nadvar,
  main,
  secondary,
  active,
  charts: CHARTS[AppConfig.COMPANY_TYPE_ID] ?? CHARTS[0],
  background: '#E0E0E0',
  footer: '#333333',
  primary: '#007AFF',
  info: '#62B1F6',
  success: '#5CB85C',
  danger: '#D9534F',
  warning: '#F0AD4E',
  dark: '#000',
  light: '#F4F4F4',
  divider: '#C9C9C9',
  placeholder: '#C7C7CD',
  primary_text: '#000000',
  secondary_text: '#808080',
  alert_success: '#F1F8E9',
  alert_info: '#E1F5FE',
  alert_warning: '#FFFDE7',
  alert_danger: '#FCE4EC',
  modifier_pallete: (
    '#F44336 #E91E63 #9C27B0 #673AB7 #3F51B5 #2196F3 #03A9F4 #00BCD4 #009688 #4CAF50 ' +
    '#8BC34A #CDDC39 #FFEB3B #FFC107 #FF9800 #FF5722 #795548 #9E9E9E #607D8B #000000'
  )
    .split(' ')
    .map((color) => ({ color })),
};

/** Colours of letters, drawings and buttons that read well beside white, the same in every edition. */
export const Ink = {
  soft: '#424242',
  faint: '#5f6368',
  go: '#2e7d32',
  stop: '#b3261e',
};

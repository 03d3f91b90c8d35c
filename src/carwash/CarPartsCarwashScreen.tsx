export { default } from '../workshop/reception/CarPartsMainScreen';

export { createCctvPage } from '../cctv/cctvPage';
export { createModPanel } from './modPanel';

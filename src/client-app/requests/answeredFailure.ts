import { refusalText } from '@/ui/forms/refusalText';

/** What the coach has decided meanwhile can't be changed any more; the next refresh shows it. */
export const answeredFailure = (usual: string) => refusalText('Тренер уже ответил на заявку.', usual);

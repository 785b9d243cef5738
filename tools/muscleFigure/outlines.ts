/**
 * The drawing of the muscle figure: one half of the body, which is mirrored. A point is "x,y" in pixels of the finished
 * picture, x counted outwards from the middle line. An outline runs smoothly through its points; "!" marks a corner.
 * After a change, `npm run figure` makes the pictures anew.
 */
import type { FigureView } from '@/exercises/muscles/muscleLabelMap';
import type { MuscleId } from '@/model/exercises/tables/muscleTable';

/**
 * One region of the picture. The renderer fills the outline on both sides of the middle line and
 * blows each shape up by itself, so neighbours stay apart in the relief even when they share a
 * muscle: the shapes of "abs" have seams between them, yet all of them give the same label. Muscle
 * decides the label, while fibres and bulge change only the lit picture. A shape without a muscle
 * still covers what lies under it and gives label 0 there, so placing one over a muscle takes that
 * area away from it.
 */
export interface Shape {
  /**
   * For whoever edits the drawing. The renderer tells shapes apart by their place in the list and
   * not by this name, so a new name leaves the pictures as they are, whereas a new place may
   * change them. The front and the back may use the same name, as both do for "triceps, lateral".
   */
  readonly name: string;
  /**
   * Points are parted by white space, and the last one joins the first without being repeated. At
   * a corner the curve takes the corner itself for the neighbour beyond it, so it does not swing
   * past. In "serratus, lower" the way from 84,322! to 81,340 passes x = (-84 + 9 * 84 + 9 * 81 -
   * 73) / 16 = 83 halfway. The first point has a second use: its distance from the fibres point
   * sets how close the stripes lie. Starting the same outline elsewhere can therefore change the
   * relief, and with fibres a space must follow the first point.
   */
  readonly outline: string;
  /** What a tap on it chooses and a load tints. Without it the shape is only relief. */
  readonly muscle?: MuscleId;
  /** The point towards which its fibres run. Bone and tendon have none. */
  readonly fibres?: string;
  /** How far it bulges, 1 by default. */
  readonly bulge?: number;
}

/**
 * The edge of the body in both views. It goes down the outside of the arm, round the hand, up to
 * the corner 95,286, down the outside of the leg and back up its inside. It begins and ends with
 * corners at x = 0, so the closing edge from 0,524 to 0,10 is a straight line on the middle, where
 * the mirrored half joins on. Without those marks the curve would bend away from it there. Places
 * inside that no shape covers belong to region 0: they are still shaded as part of the body, but
 * have no muscle.
 */
export const SILHOUETTE = `0,10! 12,11 25,17 38,34 42,58 42,70! 47,72 46,88 40,101! 37,114 32,126! 32,142 39,156 62,169
  90,179 113,185 131,203 139,233 138,262! 145,290 149,328 149,358! 158,383 166,412 168,450 166,490 167,510 176,523
  183,541 188,558 183,560 174,543! 177,566 179,592 174,594 170,570! 171,600 165,602 162,572! 162,599 156,599 154,570!
  152,590 147,589 144,562 141,535 143,510 136,480 119,440 110,402 109,380 101,346 97,312 95,286! 91,312 83,346 74,380
  73,405 79,434 85,465 94,510 100,560 97,615 87,665 80,697 79,725 82,752 89,790 87,835 75,890 67,928 69,948 73,970
  84,988 82,999 60,1002 40,1000 34,986 38,962 36,944 39,920 35,876 25,832 23,792 30,752 26,726 23,697 18,662 13,615
  7,568 4,534 0,524!`;

/**
 * Drawn whole, with negative x for the other side, so it stays round at 0,6 and 0,141 where a half
 * outline would need corners. Its points are symmetrical, so the mirrored copy falls on the same
 * place; a point moved on one side must be moved on the other too. Both views list it after the
 * neck shapes, which it covers in part. The back view keeps name and bulge but takes an outline
 * that ends higher, at 0,117. With no muscle and no fibres it gets label 0 and no stripes.
 */
const HEAD: Shape = {
  name: 'head',
  outline: '0,6 26,12 41,34 42,70 39,100 32,122 16,137 0,141 -16,137 -32,122 -39,100 -42,70 -41,34 -26,12',
  bulge: 0.5,
};

// A later shape covers an earlier one, and whatever leaves the silhouette is cut off.

// biome-ignore format: a shape a line
const FRONT: readonly Shape[] = [
  { name: 'trapezius', muscle: 'traps', fibres: '130,200', outline: '31,138! 44,152 66,166 98,179! 68,184 34,185! 28,166' },
  { name: 'sternocleidomastoid', fibres: '-10,230', outline: '34,112! 34,144 27,168 20,187! 3,190! 10,164 20,132' },
  HEAD,
  { name: 'latissimus', muscle: 'lats', fibres: '100,230', outline: '84,270! 96,262! 95,290 92,314 85,346 76,374! 76,330' },
  { name: 'external oblique', muscle: 'obliques', fibres: '-260,760', outline: '40,292! 72,290 80,330 77,368 76,402 80,430! 66,446 48,462 34,476! 39,430 41,380 41,330' },
  { name: 'serratus, lower', fibres: '130,290', bulge: 1.2, outline: '84,322! 81,340 73,350 62,352! 70,335' },
  { name: 'serratus, middle', fibres: '130,275', bulge: 1.2, outline: '86,301! 84,319 72,332 57,333! 68,316' },
  { name: 'serratus, upper', fibres: '130,260', bulge: 1.2, outline: '87,276! 86,298 70,313 52,313! 62,294' },
  { name: 'rectus sheath', muscle: 'abs', outline: '0,284! 40,292! 42,380 38,432 29,470 14,500 0,504!' },
  { name: 'rectus abdominis, first', muscle: 'abs', fibres: '20,2000', outline: '1,280! 22,282 39,294! 41,310 39,327! 20,322 2,320! 1,300' },
  { name: 'rectus abdominis, second', muscle: 'abs', fibres: '20,2000', outline: '2,322! 20,324 39,329! 41,345 39,362! 20,360 2,359! 1,340' },
  { name: 'rectus abdominis, third', muscle: 'abs', fibres: '20,2000', outline: '2,361! 20,362 39,364! 40,380 38,397! 20,400 3,399! 1,380' },
  { name: 'rectus abdominis, fourth', muscle: 'abs', fibres: '0,640', outline: '3,402! 20,402 38,399! 37,432 29,470 14,500 1,504! 1,450' },
  { name: 'pectoralis, sternal', muscle: 'chest', fibres: '122,240', outline: '2,206! 30,200 70,206 104,250! 93,270 77,287 50,296 22,292 4,280 1,245' },
  { name: 'pectoralis, clavicular', muscle: 'chest', fibres: '135,262', bulge: 0.8, outline: '3,204! 18,195 42,191 66,190! 84,214 102,248! 72,229 36,215' },
  { name: 'triceps, lateral', muscle: 'triceps', fibres: '150,520', outline: '122,268! 140,252! 148,290 152,328 150,358! 139,374! 130,320' },
  { name: 'triceps, medial', muscle: 'triceps', fibres: '150,480', outline: '97,306! 112,340 123,388! 109,384! 99,346' },
  { name: 'biceps', muscle: 'biceps', fibres: '140,450', bulge: 1.15, outline: '103,250! 120,262 132,288 139,322 139,354 133,378 128,394! 118,372 105,340 98,305 97,274' },
  { name: 'wrist flexors, ulnar', muscle: 'forearms', fibres: '160,560', outline: '108,386! 130,420 153,506! 143,507! 134,480 117,440 108,405' },
  { name: 'wrist flexors, radial', muscle: 'forearms', fibres: '168,560', outline: '111,385! 122,388 134,400! 150,450 160,505! 151,506! 138,462 121,422' },
  { name: 'brachioradialis', muscle: 'forearms', fibres: '170,580', outline: '148,350! 160,383 168,412 170,450 167,504! 159,505! 151,462 138,424 132,398 139,374' },
  { name: 'deltoid, lateral', muscle: 'delts', fibres: '126,300', outline: '100,181! 116,184 133,202 141,233 138,258 127,278! 112,230' },
  { name: 'deltoid, anterior', muscle: 'delts', fibres: '136,296', outline: '63,190! 82,185 102,183! 118,203 126,236 126,277! 108,257 90,231 75,208' },
  { name: 'thenar', outline: '156,514! 167,514 177,530 172,543 160,538', bulge: 0.7 },
  { name: 'adductors', fibres: '-10,440', outline: '48,470! 56,540 32,650! 17,650! 11,615 5,568 5,528 22,502' },
  { name: 'tensor fasciae latae', fibres: '110,640', outline: '70,446! 81,438! 88,468 96,512 95,540! 80,505 70,472' },
  { name: 'vastus lateralis', muscle: 'quads', fibres: '46,760', outline: '78,496! 95,522 102,562 99,615 88,665 76,694 65,692! 62,620' },
  { name: 'vastus medialis', muscle: 'quads', fibres: '70,740', bulge: 1.15, outline: '42,570! 58,620 54,682 44,702 31,700 23,676 27,625' },
  { name: 'rectus femoris', muscle: 'quads', fibres: '56,820', outline: '66,468! 78,502 84,550 80,605 68,655 61,682! 53,682! 47,640 41,585 48,520' },
  { name: 'sartorius', fibres: '-60,900', bulge: 0.9, outline: '63,451! 70,448! 64,485 49,540 34,600 24,655 25,700 31,738! 22,715 16,660 23,600 39,535 54,485' },
  { name: 'patella', bulge: 0.6, outline: '55,697 67,703 68,720 56,734 44,722 43,705' },
  { name: 'gastrocnemius, medial', muscle: 'calves', fibres: '44,1000', outline: '31,748! 43,776 46,820 42,862! 31,852 22,828 21,790' },
  { name: 'soleus, medial', muscle: 'calves', fibres: '50,1000', bulge: 0.8, outline: '28,852! 43,864! 46,890 45,922! 38,916! 34,880' },
  { name: 'soleus and fibularis', muscle: 'calves', fibres: '60,1000', outline: '79,746! 91,790 89,835 77,890 68,922! 68,860 72,790' },
  { name: 'tibialis anterior', fibres: '52,1000', outline: '68,746! 78,772 79,820 69,880 58,932! 54,880 53,820 57,772' },
];

// biome-ignore format: a shape a line
const BACK: readonly Shape[] = [
  { name: 'external oblique', muscle: 'obliques', fibres: '260,700', outline: '82,350! 77,382 76,405 81,432! 60,426 42,428! 50,385' },
  { name: 'erector spinae', muscle: 'lowerBack', fibres: '0,620', bulge: 1.1, outline: '1,320! 28,330 42,380 44,424 28,450 12,470 1,482! 1,400' },
  { name: 'latissimus', muscle: 'lats', fibres: '112,252', outline: '24,270! 60,266 97,268! 95,292 92,314 84,346 68,384 46,418! 36,388 22,360 8,338!' },
  { name: 'teres major', muscle: 'lats', fibres: '125,245', outline: '52,270! 74,250 104,240! 100,266 84,281 66,281' },
  { name: 'infraspinatus', fibres: '130,215', outline: '40,210! 74,204 106,232! 92,248 72,262 50,274! 34,270!' },
  { name: 'trapezius, middle and lower', muscle: 'traps', fibres: '112,186', outline: '1,186! 50,182 98,186! 72,202 54,216 44,252 28,298 1,350! 1,260' },
  { name: 'trapezius, upper', muscle: 'traps', fibres: '135,205', outline: '1,110! 17,110! 23,136 38,154 64,167 102,180! 78,193 40,196 1,190! 1,150' },
  { ...HEAD, outline: '0,6 26,12 41,34 42,70 37,96 24,112 0,117 -24,112 -37,96 -42,70 -41,34 -26,12' },
  { name: 'triceps, medial', muscle: 'triceps', fibres: '140,460', outline: '99,325! 120,340 124,384! 109,384! 101,354' },
  { name: 'triceps, lateral', muscle: 'triceps', fibres: '132,430', outline: '116,252! 138,250! 147,288 151,326 147,360! 135,340 122,312' },
  { name: 'triceps, long', muscle: 'triceps', fibres: '134,430', bulge: 1.1, outline: '103,242! 118,256 125,290 124,325 117,360! 104,338 97,308 97,274' },
  { name: 'triceps, tendon', muscle: 'triceps', bulge: 0.4, outline: '125,312! 136,338 145,360 137,382! 123,386! 118,360' },
  { name: 'wrist flexor, ulnar', muscle: 'forearms', fibres: '160,560', outline: '108,388! 122,396! 138,445 152,506! 143,507! 134,480 117,440 108,405' },
  { name: 'brachioradialis', muscle: 'forearms', fibres: '172,560', outline: '148,352! 160,383 168,412 170,450 167,490! 150,430 139,384' },
  { name: 'wrist extensors', muscle: 'forearms', fibres: '165,580', outline: '139,382! 152,408 161,452 166,504! 153,506! 141,460 128,420 126,399' },
  { name: 'olecranon', bulge: 0.7, outline: '127,380 135,386 131,399 121,398 119,387' },
  { name: 'deltoid, lateral', muscle: 'delts', fibres: '132,300', outline: '100,181! 116,184 133,202 141,233 139,256 133,272! 112,230' },
  { name: 'deltoid, posterior', muscle: 'delts', fibres: '150,290', outline: '60,210! 80,197 102,185! 120,205 130,236 132,271! 112,253 88,232' },
  { name: 'adductor magnus', fibres: '10,440', outline: '4,520! 34,530! 28,600 18,650! 11,615 5,568' },
  { name: 'vastus lateralis', muscle: 'quads', fibres: '70,800', outline: '90,496! 102,560 99,615 89,665 80,690! 70,600 72,530' },
  { name: 'gastrocnemius and soleus', muscle: 'calves', fibres: '52,1040', bulge: 0.8, outline: '24,820! 89,815! 86,846 76,890 65,926! 41,926! 34,878' },
  { name: 'Achilles tendon', bulge: 0.5, outline: '42,850! 55,828! 70,846! 60,892 57,935 60,966! 45,966! 48,935 48,892' },
  { name: 'heel', bulge: 0.6, outline: '52,962 65,972 67,992 52,1002 38,993 39,973' },
  { name: 'gastrocnemius, lateral', muscle: 'calves', fibres: '60,1000', outline: '66,716! 79,742 89,785 86,825 72,848 58,832 54,790 55,745' },
  { name: 'gastrocnemius, medial', muscle: 'calves', fibres: '48,1000', bulge: 1.1, outline: '42,716! 53,742 55,790 54,836 42,862 28,842 22,795 30,750' },
  { name: 'semimembranosus', muscle: 'hams', fibres: '26,800', bulge: 0.9, outline: '24,580! 44,620 43,684 30,730! 22,698 17,655' },
  { name: 'biceps femoris', muscle: 'hams', fibres: '76,860', outline: '48,525! 76,525! 86,570 85,625 79,675 78,728! 65,696 53,655 48,590' },
  { name: 'semitendinosus', muscle: 'hams', fibres: '32,860', outline: '25,525! 50,525! 54,580 52,640 44,684 33,722! 31,670 24,615 21,570' },
  { name: 'gluteus medius', muscle: 'glutes', fibres: '100,520', outline: '34,444! 50,428 79,432! 87,464 93,502! 60,480' },
  { name: 'gluteus maximus', muscle: 'glutes', fibres: '330,760', bulge: 1.05, outline: '1,484! 14,466 33,444! 58,454 80,480 87,512 78,540 52,549 20,545 3,528' },
];

/**
 * The place in a list is also the number of the region: layOut writes index + 1, and readers
 * subtract 1 again. HEAD is third in the front list and so region 3 there, but region 8 in the
 * back. Region 0 looks up index -1, finds nothing and so means no shape. Order matters as well:
 * the rectus sheath comes before the four parts of the rectus abdominis and shows only where they
 * leave it free, as between y = 320 and 322 near the middle line. Those gaps thus still belong to
 * "abs". Placed after them, it would hide them.
 */
export const SHAPES: Readonly<Record<FigureView, readonly Shape[]>> = { front: FRONT, back: BACK };

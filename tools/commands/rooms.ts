/*
 * Ends the command with an error when checkRooms returns false.
 */
import { checkRooms } from '../rooms/checkRooms';

if (!checkRooms()) throw new Error('Folders, imports and stylesheets have an order: see ARCHITECTURE.md.');

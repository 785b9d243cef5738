import { checkRooms } from '../rooms/checkRooms';

if (!checkRooms()) throw new Error('Imports go down, never up: see ARCHITECTURE.md.');

// The gallery's page: the sections of the areas above the kit, then the kit itself, which shows them all.
import '../../charts/browser/charts.gallery.tsx';
import '../../ui/browser/gallery/main.tsx';

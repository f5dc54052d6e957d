// The gallery's page: the sections of the areas above the kit, then the kit itself, which shows them all.
import '../../actions/browser/components.gallery.tsx';
import '../../charts/browser/charts.gallery.tsx';
import '../../editor/browser/property-grid.gallery.tsx';
import '../../lvgl/browser/lvgl.gallery.tsx';
import '../../ui/browser/gallery/main.tsx';
